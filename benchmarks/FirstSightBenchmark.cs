using Kelmo.Demos;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>
/// The first frames of a scene on a real driver, whose own store of compiled shaders is off: each measurement is a
/// program of its own.
/// </summary>
public static class FirstSightBenchmark
{
    const string Prepared = "KELMO_PREPARED";
    const double Share = 5;

    public static void Run()
    {
        if (Environment.GetEnvironmentVariable(Prepared) is { } prepared)
        {
            Measure(prepared == "yes");
            return;
        }

        foreach (var choice in (string[])["no", "yes"])
        {
            var start = new System.Diagnostics.ProcessStartInfo(Environment.ProcessPath!, [.. Arguments()]);
            start.Environment[Prepared] = choice;
            start.Environment["MESA_SHADER_CACHE_DISABLE"] = "true";
            System.Diagnostics.Process.Start(start)!.WaitForExit();
        }
    }

    static IEnumerable<string> Arguments()
    {
        // Started through "dotnet", the program's file comes first.
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            yield return typeof(FirstSightBenchmark).Assembly.Location;
        yield return nameof(FirstSightBenchmark);
    }

    static void Measure(bool isPrepared)
    {
        using var window = new Window("First sight", 1280, 720, isOffscreen: true);
        using var device = new GraphicsDevice(Window.FunctionAddress);
        Runtime.Reset();
        Runtime.Current.Clock.CaptureFrameRate = 60;

        // Something has been seen before, as a login panel is.
        var first = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        new SceneObject("Camera", typeof(Camera)).Transform.Position = new System.Numerics.Vector3(0, 0, -5);
        Frame();
        EngineObject.DestroyNow(first);
        Demo.Find("Village")!.Build();
        var (steps, longest) = (0, 0.0);
        if (isPrepared)
            for (var isDone = false; !isDone; steps++)
                longest = Math.Max(longest, ThreadClock.Time(() => isDone = FirstSight.Prepare(Share)));
        var frames = string.Join(", ", Enumerable.Range(0, 4).Select(_ => $"{ThreadClock.Time(Frame):F0}"));
        Console.WriteLine($"{(isPrepared ? $"after {steps} steps of up to {longest:F0} ms" : "unprepared")}: the first frames "
            + $"take {frames} ms of the main thread");
    }

    static void Frame() => Runtime.Current.Step();
}
