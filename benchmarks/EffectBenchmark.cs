using System.Diagnostics;
using System.Numerics;
using System.Text;
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Benchmarks;

/// <summary>500 effects that play in the scene, and spawns of effects that were used before.</summary>
internal static class EffectBenchmark
{
    const int Effects = 500, Frames = 300, Spawns = 5000;

    const string Burst = """
        { "name": "burst", "components": [{ "type": "ParticleSystem", "StartLifetime": 0.5, "EmissionRate": 10 }],
          "children": [{ "name": "ring" }, { "name": "glow_high" }] }
        """;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-effects-").FullName;
        try
        {
            Install(folder);
            Measure();
        }
        finally
        {
            ResourceIndexManager.CurrentInstance.Shutdown();
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Measure()
    {
        GameClock.CaptureFrameRate = 60;
        GraphicsQuality.Current.CurrentProfile().maxEffectCount = Effects;
        var manager = EffectManager.CurrentInstance;
        manager.LoadEffectConfig();
        manager.PreloadTemplate("burst", null, EffectLoadScope.DontDestroyOnLoad, false,
            DownloadPriority.DownloadPRI_Superlative_Sync);
        var parameters = new SceneEffectParams();
        parameters.Reset();
        (parameters.mEffectName, parameters.mPlayMode) = ("burst", SceneEffectPlayMode.PlayLoop);
        for (var i = 0; i < 10; i++)
            Frame();

        var effects = new SceneEffect[Effects];
        for (var i = 0; i < Effects; i++)
        {
            parameters.mPosition = new Vector3(i % 25, 0, i / 25);
            effects[i] = SceneEffectPool.CurrentInstance.Get()!;
            effects[i].Play(parameters);
        }

        Frame();
        var (managing, whole) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < Frames; i++)
        {
            managing = Math.Min(managing, ThreadClock.Time(() => manager.Update(0)));
            whole = Math.Min(whole, ThreadClock.Time(Frame));
        }

        Console.WriteLine($"{manager.CountActive} effects: {managing:F3} ms a frame, with particles and the rest of a frame {whole:F2} ms");

        for (var i = 0; i < 20; i++)
            effects[i].Release();
        var bytes = 0L;
        var clock = new Stopwatch();
        for (var i = 0; i < Spawns; i++)
        {
            if (i == Spawns / 2)
            {
                bytes = GC.GetAllocatedBytesForCurrentThread();
                clock.Start();
            }

            effects[0] = SceneEffectPool.CurrentInstance.Get()!;
            effects[0].Play(parameters);
            effects[0].Update();
            effects[0].Release();
        }

        clock.Stop();
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine(
            $"a used effect spawned, started and released: {clock.Elapsed.TotalMicroseconds / (Spawns / 2):F1} us, "
            + $"{bytes / (Spawns / 2)} bytes");
    }

    static void Frame()
    {
        Runtime.Current.Step();
        BatchManager.Instance.Update();
    }

    static void Install(string folder)
    {
        var game = Path.Combine(folder, "game");
        Directory.CreateDirectory(Path.Combine(game, "effect"));
        File.WriteAllText(Path.Combine(game, "effect/burst.json"), Burst, Encoding.UTF8);
        Directory.CreateDirectory(Path.Combine(game, "scripts"));
        File.WriteAllText(Path.Combine(game, "scripts/main.lua"), "");
        var output = Path.Combine(folder, "out");
        new GamePacker(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game), output,
            new PackOptions()).Pack();
        ClientUtil.StreamingAssetsRoot = Path.Combine(output, "package");
        ClientUtil.PersistentRoot = Path.Combine(folder, "client");
        ResourceIndexManager.CurrentInstance.Init();
    }
}
