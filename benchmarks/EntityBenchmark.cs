/*
 * Measures a crowd of 300 entities from the sample game: walking, standing, with running material
 * looks and with motion copies, and then how fast entities are spawned and released. Start packs
 * the game into a temporary folder, sets up the managers and lays a sloping ground. Measure adds
 * load to the same crowd step by step, so the order of its parts matters, and passes most of the
 * work to AnimationBenchmark.Measure. Frame runs the managers and the engine in the order that
 * each whole frame needs.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Benchmarks;

/// <summary>
/// A crowd of the sample game's people and monsters that walks over uneven ground, and how fast it comes and goes.
/// </summary>
internal static class EntityBenchmark
{
    const int Count = 300;

    static readonly string[] Models = ["hero", "baker", "farmer", "gloomcap", "stag"];

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-entities").FullName;
        try
        {
            Start(folder);
            Measure();
        }
        finally
        {
            // Runs after a failure too, so that neither the folder nor the state of the shared
            // managers outlives the benchmark.
            ResourceIndexManager.Current.Shutdown();
            Directory.Delete(folder, true);
            Runtime.Reset();
        }
    }

    static void Start(string folder)
    {
        // The game is found relative to this source file, so the benchmark needs the source tree
        // at the place where it was compiled.
        var game = Path.Combine(Path.GetDirectoryName(ThisFile())!, "../game");
        var source = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game);
        new GamePacker(source, folder, new PackOptions()).Pack();
        Runtime.Reset();
        (ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot) = (folder + "/client", folder + "/package");
        // The order counts: the roots are set first, then come the cipher settings, the index and
        // the model manifest, which is itself loaded as a resource.
        ResourceCipherConfig.Current.Load();
        ResourceIndexManager.Current.Init();
        EntityManager.Current.LoadModelManifest();
        GameClock.CaptureFrameRate = 60;
        var ground = new SceneObject("Ground", typeof(BoxCollider)) { Layer = GameDefines.Current.LayerGround };
        // A thin plate of 200 by 200, tilted by 8 degrees, gives the walkers a slope to follow.
        ground.Transform.EulerAngles = new Vector3(8, 0, 0);
        ground.FindComponent<BoxCollider>()!.Size = new Vector3(200, 0.1f, 200);
    }

    static void Measure()
    {
        var crowd = Spawn();
        foreach (var entity in crowd)
        {
            // Spawn numbers the entities from 0, which gives rows of 20 at a distance of 2: entity
            // 45 stands at (10, 0, 4).
            entity.SetPositionXYZ(entity.GetGameId() % 20 * 2, 0, entity.GetGameId() / 20 * 2);
            entity.SetBlobShadow(true);
            entity.SetFollowGroundSlope(true);
            entity.PlayAnimation("run", AnimationWrapMode.Loop, CrossFadeMode.True, 0);
        }

        var turn = 0;
        AnimationBenchmark.Measure("300 walk, turn, follow the slope: whole frame", 300, () =>
        {
            turn++;
            for (var i = 0; i < crowd.Length; i++)
            {
                // Each entity turns once in 60 rounds, and the offset i spreads this out to 5 of
                // the 300 a round. The directions are multiples of 60: entity 5 gets 60 in round
                // 55 and 120 in round 115.
                if ((turn + i) % 60 == 0)
                    crowd[i].SetDirection((turn + i) % 360);
                // Without its Y part the step stays level, and the height is left to the ground.
                // At 60 frames a second it makes about 3 units a second.
                crowd[i].MoveBy(crowd[i].GetForward() with { Y = 0 } * 0.05f);
            }

            Frame();
        });
        AnimationBenchmark.Measure("300 stand and breathe: whole frame", 300, Frame);
        AnimationBenchmark.Measure("300 stand: entities alone", 300, () =>
        {
            EntityManager.Current.UpdateAll();
            EntityManager.Current.UpdateLate();
        });

        // The first 100 entities share five looks, 20 of each.
        for (var i = 0; i < 100; i++)
            Shine(crowd[i], i % 5);
        AnimationBenchmark.Measure("and 100 of them with a running look", 300, EntityManager.Current.UpdateAll);

        // Every fifth entity is a hero, because Spawn goes through the five models in turn.
        // Indices 0 to 45 give ten of them.
        for (var i = 0; i < 50; i += 5)
            crowd[i].SetMotionGhost(false, Colour.White, 0.03f, 5, 1);
        AnimationBenchmark.Measure("and 10 heroes with 5 copies each", 300, () =>
        {
            // AnimationBenchmark.Measure begins only one frame for all its rounds. Time has to
            // pass in each round here, as the copies depend on it.
            Runtime.Current.Clock.BeginFrame();
            EntityManager.Current.UpdateAll();
        });

        // The crowd has to go before the spawns are timed. Its templates have been loaded by then,
        // which is what makes them warm.
        Release(crowd, keepModel: false);
        AnimationBenchmark.Measure(
            "50 spawned from warm templates, and released", 50, () => Release(Spawn(50), keepModel: false));
        // Here released models are kept for the next spawn, while the line before has new ones
        // made from the template.
        AnimationBenchmark.Measure(
            "50 spawned from used models, and released", 50, () => Release(Spawn(50), keepModel: true));
        MeasureArrival(100);
        MeasureArrival(1000);
    }

    /// <summary>What a player feels when many others come into view together.</summary>
    static void MeasureArrival(int count)
    {
        // The longest frame of each of nine rounds is kept; once sorted, index 4 is the median.
        var longest = new double[9];
        var frames = 0;
        for (var round = 0; round < longest.Length; round++)
        {
            var crowd = new SceneEntity[count];
            // The whole group is created with no frame in between, so all of its loading falls on
            // the frames that follow.
            for (var i = 0; i < count; i++)
            {
                crowd[i] = EntityManager.Current.CreateEntity(i, EntityKind.OtherRole, "model/m_hero", null)!;
                crowd[i].SetPositionXYZ(i % 40 * 2, 0, i / 40 * 2);
            }

            // Ends when the entity created last has its model. The count starts anew in each
            // round, so the number printed is that of the ninth.
            for (frames = 0; !crowd[^1].IsModelLoaded; frames++)
                longest[round] = Math.Max(longest[round], ThreadClock.Time(Frame));
            Release(crowd, keepModel: false);
            // An untimed frame takes the clearing up after the release, which would otherwise
            // count towards the next round.
            Frame();
        }

        Array.Sort(longest);
        Console.WriteLine($"{count + " heroes at once: the longest frame",-48} {longest[4],8:F3} ms, all there after {frames}");
    }

    static void Shine(SceneEntity entity, int look)
    {
        // Long enough that no look runs out while it is measured.
        const float forEver = 1e6f;
        var (dark, light) = (Colour.Black, Colour.White);
        if (look == 0)
            entity.StartMaterialPulse(forEver, 1, 2);
        else if (look == 1)
            entity.StartColorFlash(forEver, 1, dark, light);
        else if (look == 2)
            entity.StartFlash(dark, light, 1);
        else if (look == 3)
            entity.StartFadeOut(1, 0, forEver, null);
        else
            entity.EnableHighlight(dark, light, 1);
    }

    static SceneEntity[] Spawn(int count = Count)
    {
        var crowd = new SceneEntity[count];
        for (var i = 0; i < count; i++)
        {
            var model = "model/m_" + Models[i % Models.Length];
            crowd[i] = EntityManager.Current.CreateEntity(i, EntityKind.NPC, model, null)!;
        }

        TemplateFactoryManager.Current.Tick();
        // Models load over several frames. The pause gives other threads time to work, and the
        // loop has no limit, so a model that never loads would hang the benchmark.
        while (!Array.TrueForAll(crowd, static entity => entity.IsModelLoaded))
        {
            Frame();
            Thread.Sleep(1);
        }

        // Callbacks still waiting are run here, so that none of them falls into a measurement by
        // the caller.
        EntityManager.Current.FlushReadyCallbacks();
        return crowd;
    }

    static void Release(SceneEntity[] crowd, bool keepModel) =>
        Array.ForEach(crowd, entity => entity.Release(keepModel));

    static void Frame()
    {
        // Entities and templates go before the engine's step, so that it sees their changes. The
        // late update comes last, when the step has posed the models.
        EntityManager.Current.UpdateAll();
        TemplateFactoryManager.Current.Tick();
        Runtime.Current.Step();
        EntityManager.Current.FlushReadyCallbacks();
        BatchManager.Current.Update();
        EntityManager.Current.UpdateLate();
    }

    /// <summary>
    /// The compiler fills in the path of the file that calls this method, so it must be called
    /// without an argument.
    /// </summary>
    static string ThisFile([CallerFilePath] string path = "") => path;
}
