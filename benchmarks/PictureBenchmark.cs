using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>Our own share of what changes the main camera's picture: the device's calls do nothing.</summary>
internal static class PictureBenchmark
{
    const int Frames = 2000;

    public static void Run()
    {
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        Measure("camera alone", static _ => { });
        Measure("30 passes, target below 0.05 ms", static eye =>
        {
            for (var i = 0; i < 30; i++)
                eye.AddComponent<ScreenFadeOut>();
        });
        Measure("blur of 16 rounds", static eye => eye.AddComponent<RapidBlurEffect>().BlurIterations = 16);
        Measure("glow", static eye => eye.AddComponent<BloomEffectSec>());
    }

    static void Measure(string name, Action<SceneObject> prepare)
    {
        Runtime.Reset();
        _ = new Client();
        prepare(new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" });
        AnimationBenchmark.Measure(name, Frames, Runtime.Current.Rendering.DrawFrame);
    }
}
