/*
 * Plays random effect files, treats them to random script calls and checks that they look the same
 * when played again and leave nothing behind. For each seed the test writes the files, counts
 * objects and assets after one known effect, and then hands each name to Try. Try alternates Live,
 * which does the random things, with Play, which records what is seen in each frame, and compares
 * the records. Settle has to come between them, since what remains of one play would be taken for
 * part of the next.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[LongTests]
public sealed class RandomEffectTests(EntityGame game) : IClassFixture<EntityGame>
{
    const int Count = 40;

    /// <summary>Physics may let something begin or end so many frames earlier or later than the last time.</summary>
    const int Margin = 3;

    static readonly string[] deeds =
    [
        "SetHidden(true)", "SetHidden(false)", "Pause()", "Resume()", "SetSpeed(0)", "SetSpeed(3)", "SetEmission(false)",
        "SetEmission(true)", "RotateY(40)", "SetLayer(9)", "SetMarkedChildrenActive(true)", "SetScale(2)",
        "SetLinkTarget(Vector3.New(0, 3, 0))",
    ];

    /// <summary>4,000 effects in a long run. KELMO_SEED begins elsewhere.</summary>
    [Fact]
    public void Any_mix_of_components_plays_again_and_leaves_nothing_behind()
    {
        // A failure names its seed, and giving that seed here repeats the same files and deeds.
        // Text that is no number throws. A hundred seeds of 40 effects make the 4,000.
        var first = int.Parse(Environment.GetEnvironmentVariable("KELMO_SEED") ?? "1");
        for (var seed = first; seed < first + Endurance.Choose(1, 100); seed++)
        {
            var effects = new RandomEffects(seed, Count);
            var files = effects.Files().ToDictionary();
            foreach (var (path, text) in files)
                game.Write(path, text);
            using var world = new EffectWorld(game);
            // One effect lives through everything before the count, so that what is made only once
            // per world is not blamed on the first random effect.
            Live(world, "hit", new Random(1));
            // Objects come first: counting them throws out the templates, whose assets would
            // otherwise be counted as well. The loop below ends with the same step before assets
            // are counted again.
            var (objects, assets) = (CountObjects(world), CountAssets(world));
            foreach (var name in effects.Names)
            {
                // Each effect gets a new generator, so its deeds do not depend on how many numbers
                // the effects before it used up.
                var fault = Try(world, name, new Random(seed));
                EngineEar.Check();
                // Only growth counts. A kind that was not there before is compared with 0.
                var left = CountObjects(world).Where(kind => kind.Value > objects.GetValueOrDefault(kind.Key));
                Assert.True(fault == null && !left.Any(),
                    $"Seed {seed}, {name}: {fault} {string.Join(' ', left)}\n{files[$"effect/{name}.json"]}");
            }

            // A few stay in the hands of whoever used them last.
            Assert.InRange(CountAssets(world), 0, assets + 20);
        }
    }

    /// <summary>
    /// Gives null if both repeats match the first play, otherwise the first difference. The
    /// generator runs on, so other deeds precede each repeat.
    /// </summary>
    static string? Try(EffectWorld world, string name, Random random)
    {
        Live(world, name, random);
        var first = Play(world, name);
        for (var again = 0; again < 2; again++)
        {
            Live(world, name, random);
            if (SeenAndHeard.All() is { Count: > 0 } left)
                return "it leaves " + string.Join(", ", left);
            var now = Play(world, name);
            // Of 40 frames those from 3 to 36 are compared, so the window around them never leaves
            // either list. Looking both ways finds what is new as well as what is missing.
            for (var frame = Margin; frame < now.Count - Margin; frame++)
                if (FindOther(now[frame], first, frame) is { } added)
                    return $"in frame {frame} there is {added}";
                else if (FindOther(first[frame], now, frame) is { } missing)
                    return $"in frame {frame} there is no {missing}";
        }

        return null;
    }

    /// <summary>
    /// Gives the first thing without a like in any of the seven frames around: for frame 10 those
    /// from 7 to 13. Null means that all were found.
    /// </summary>
    static SeenAndHeard? FindOther(List<SeenAndHeard> things, List<List<SeenAndHeard>> frames, int frame) => things.Find(thing =>
        !frames[(frame - Margin)..(frame + Margin + 1)].Exists(near => near.Exists(thing.IsLike)));

    static List<List<SeenAndHeard>> Play(EffectWorld world, string name)
    {
        // The template may have gone while nobody asked for it.
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3, IgnoreBudget = true {"}"})");
        // Now the template is there, and the play that is recorded does not depend on how long
        // loading takes.
        world.RunUntil("not effect:IsPlaceholder()");
        world.Run("effect:Release()");
        Settle(world);

        // Bodies move in steps that last several frames: each play begins with one.
        for (var step = GameClock.FixedTime; step == GameClock.FixedTime;)
            world.Frames(1);
        var frames = new List<List<SeenAndHeard>>();
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3, IgnoreBudget = true {"}"})");
        for (var frame = 0; frame < 40; frame++)
        {
            world.Frames(1);
            // Sounds are not compared, but Settle and Try still wait and look for them.
            frames.Add(SeenAndHeard.All().FindAll(static thing => !thing.IsHeard));
        }

        world.Run("effect:Release()");
        Settle(world);
        return frames;
    }

    /// <summary>Scripts do what they like with it, in the scene and then on somebody.</summary>
    static void Live(EffectWorld world, string name, Random random)
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = {random.Next(4)}, HideLevel = {random.Next(3)} {"}"})");
        world.RunUntil("effect:IsFinished() or not effect:IsPlaceholder()");
        Change(world, random);
        // An effect of play mode 0 runs on after its release. Paused or at speed 0 it would not
        // come to its end, and Settle would wait in vain.
        world.Run("effect:Release() effect:Resume() effect:SetSpeed(1) effect:SetHidden(false)");
        Settle(world);

        world.Run("ready = {} hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        var kind = (EffectKind)new[] { 0, 1, 3, 4 }[random.Next(4)];
        world.Run($"effect = add(hero, '{name}', {random.Next(5)}, {"{"} Kind = {(int)kind} {"}"}, 'bind_hand_r')");
        Change(world, random);
        world.Run($"hero:SetPositionXYZ({random.Next(40)}, 0, 0)");
        Change(world, random);
        world.Run(random.Next(2) == 0 ? "hero:RemoveAllEffects() hero:Release()" : "hero:Release()");
        Settle(world);
    }

    static void Change(EffectWorld world, Random random)
    {
        for (var step = 0; step < 4; step++)
        {
            // This may be 0 frames, so that two deeds fall into the same one.
            world.Frames(random.Next(20));
            world.Run("effect:" + deeds[random.Next(deeds.Length)]);
        }

        if (random.Next(3) == 0)
            ChangeScene(world);
    }

    static void ChangeScene(EffectWorld world)
    {
        Scenes.Provide("elsewhere", static () => { });
        Scenes.Load("elsewhere");
        world.Frames(2);
    }

    /// <summary>Until everything has come to its end.</summary>
    static void Settle(EffectWorld world)
    {
        world.Frames(1);
        // Gives up quietly after 3000 * 20 = 60,000 frames, so callers have to look for themselves
        // whether something is left.
        for (var i = 0; i < 3000 && (world.Effects.LiveCount + world.Effects.LeavingCount > 0 || SeenAndHeard.All().Count > 0); i++)
            world.Frames(20);
    }

    static Dictionary<string, int> CountObjects(EffectWorld world)
    {
        // Counting changes the world: it leaves the scene and drops all templates. Each count is
        // thus taken in the same state and can be compared.
        ChangeScene(world);
        for (var i = 0; i < 2; i++)
        {
            // What was thrown out for effects goes with those that are gone already.
            world.Effects.ClearTemplates(all: true);
            world.Frames(5);
            GC.Collect();
        }

        // Templates count as assets do: a few stay in the hands of whoever used them last.
        return Resources.FindAll(typeof(SceneObject)).Where(static found => ((SceneObject)found).Scene != default)
            .CountBy(static found => $"{found}").ToDictionary();
    }

    /// <summary>Materials, meshes, sounds and the like that somebody still holds.</summary>
    static int CountAssets(EffectWorld world)
    {
        world.Frames(200);
        world.MeasureMemory();
        return Resources.FindAll(typeof(EngineObject)).Count(static found => found is not (SceneObject or Component));
    }
}
