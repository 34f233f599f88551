using Kelmo.Demos;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// The first frames of a scene on a real driver, whose own store of compiled shaders is off: each measurement is a
/// program of its own.
/// </summary>
public static class FirstSightBenchmark
{
    const string Limit = "KELMO_FIRST_SIGHT";

    public static void Run()
    {
        if (Environment.GetEnvironmentVariable(Limit) is { } limit)
        {
            Measure(double.Parse(limit));
            return;
        }

        foreach (var choice in (string[])["1e9", "15"])
        {
            var start = OwnProcess.Of(nameof(FirstSightBenchmark));
            start.Environment[Limit] = choice;
            start.Environment["MESA_SHADER_CACHE_DISABLE"] = "true";
            System.Diagnostics.Process.Start(start)!.WaitForExit();
        }
    }

    static void Measure(double limit)
    {
        using var window = new Window("First sight", 1280, 720, isOffscreen: true);
        using var device = new GraphicsDevice(Window.FunctionAddress);
        Runtime.Reset();
        Runtime.Current.Clock.CaptureFrameRate = 60;
        FirstSight.Current.Milliseconds = limit;

        // Something has been seen before, as a login panel is.
        var first = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        new SceneObject("Camera", typeof(Camera)).Transform.Position = new System.Numerics.Vector3(0, 0, -5);
        Frame();
        EngineObject.DestroyNow(first);
        Demo.Find("Village")!.Build();
        var frames = Enumerable.Range(0, 12).Select(_ => $"{ThreadClock.Time(Frame):F0}").ToList();
        Console.WriteLine($"{(limit > 1e6 ? "all at once" : $"{limit} ms a frame")}: the first frames take "
            + $"{string.Join(", ", frames)} ms of the main thread");
    }

    static void Frame() => Runtime.Current.Step();
}
