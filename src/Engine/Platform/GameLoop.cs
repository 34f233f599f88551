using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Opens the window and steps the engine until someone quits.</summary>
public sealed class GameLoop : IDisposable
{
    const int FramesPerSecond = 60;

    readonly EngineOptions options;
    readonly Window window;

    public GameLoop(EngineOptions options)
    {
        this.options = options;
        window = new Window(options.Title, options.Width, options.Height, options.IsOffscreen);
        Runtime.Current.Clock.CaptureFrameRate = options.FixedFrameRate;
        Runtime.Current.Program.IsOffscreen = options.IsOffscreen;
        Runtime.Current.Program.Folders = options.Folders;
    }

    /// <summary>Gives the exit code.</summary>
    public int Run()
    {
        var clock = Runtime.Current.Clock;
        var program = Runtime.Current.Program;
        while (!program.HasEnded && (options.FrameLimit == 0 || clock.FrameCount < options.FrameLimit))
        {
            var began = Stopwatch.GetTimestamp();
            Runtime.Current.Step();
            window.Swap();
            if (!window.WaitsForScreen && options.FixedFrameRate == 0)
                Wait(began);
        }

        Runtime.Current.Shutdown();
        return program.ExitCode;
    }

    public void Dispose() => window.Dispose();

    static void Wait(long began)
    {
        var rest = TimeSpan.FromSeconds(1.0 / FramesPerSecond) - Stopwatch.GetElapsedTime(began);
        if (rest > TimeSpan.Zero)
            Thread.Sleep(rest);
    }
}
