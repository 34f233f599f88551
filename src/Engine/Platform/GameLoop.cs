/*
 * Sets up the runtime from the options, opens the window with its graphics device, and runs frames
 * until the program ends or the frame limit is reached. Each pass of Run reads events, plays the
 * input script, steps the engine, saves pictures, presents, and then paces itself. The list of
 * pictures links the script to SavePictures: a command adds a path before the step, and the file
 * is written after it. A fixed frame rate means a repeatable run, which goes without sound device,
 * compile budget and pacing. Dispose is left to the caller, after Run.
 */
namespace Kelmo.Engine;

/// <summary>Opens the window and steps the engine until someone quits.</summary>
public sealed class GameLoop : IDisposable
{
    /// <summary>
    /// Milliseconds between two looks at the events while the game stands still, so about 20 a
    /// second.
    /// </summary>
    const int BackgroundPause = 50;

    /// <summary>What compiles in one frame: it stays below 50 ms even when the last program takes long.</summary>
    const double CompileMilliseconds = 5;

    readonly EngineOptions options;
    readonly Window window;
    readonly GraphicsDevice device;
    readonly FramePace pace = new();
    readonly InputScript? script;
    readonly List<string> pictures = [];

    public GameLoop(EngineOptions options)
    {
        this.options = options;
        Runtime.Current.Clock.CaptureFrameRate = options.FixedFrameRate;
        Runtime.Current.Program.IsOffscreen = options.IsOffscreen;
        Runtime.Current.Program.Folders = options.Folders;
        Runtime.Current.Audio.WantsDevice = options.FixedFrameRate == 0;
        Runtime.Current.Audio.Microphone.File = options.MicrophoneFile;
        if (options.InputScript != null)
            script = new InputScript(options.InputScript, pictures.Add);
        FontLibrary.ReadAhead();
        // The window has to come first, because the device gets its functions through
        // Window.FunctionAddress.
        window = new Window(options.Title, options.Width, options.Height, options.IsOffscreen);
        device = new GraphicsDevice(Window.FunctionAddress);

        // Repeatable runs show everything at once.
        if (options.FixedFrameRate == 0)
        {
            FirstSight.Current.Milliseconds = CompileMilliseconds;
            device.TakeMemoryAhead();
        }
    }

    /// <summary>Programs that nobody watches may leave the screen as it is but for the pictures that they save.</summary>
    internal static bool ShowsEveryFrame { get; set; } = true;

    /// <summary>
    /// The limit is compared for equality, so 0 does not match once frames have been counted.
    /// </summary>
    bool IsOver => Runtime.Current.Program.HasEnded || Frame == options.FrameLimit;

    static int Frame => Runtime.Current.Clock.FrameCount;

    /// <summary>Gives the exit code.</summary>
    public int Run()
    {
        do
        {
            window.ReadEvents();
            // In this kind of loop, continue goes on to the condition at the bottom, so a quit
            // during the pause still ends the program.
            if (StandsStill())
                continue;
            // Comes before the step so that its events belong to this frame, and before IsLookedAt
            // is set because a picture command makes the frame worth drawing.
            script?.Play();
            Runtime.Current.Rendering.ScreenSize = window.Size;
            var isSeen = window.IsSeen;
            Runtime.Current.Rendering.IsLookedAt =
                (isSeen && ShowsEveryFrame) || options.PicturePath != null || pictures.Count > 0;
            Runtime.Current.Step();
            // The screen is read back before the frame is presented and swapped.
            SavePictures();
            Runtime.Current.Rendering.Present(window.Size);
            window.WaitsForScreen = isSeen && !ApplicationHost.IsHurried;
            if (isSeen)
                window.Swap();
            // Runs with a fixed rate do not sleep, since their clock does not follow real time.
            if (options.FixedFrameRate > 0)
                continue;
            if (ApplicationHost.IsHurried)
                pace.Hurry();
            else
                pace.Wait(Application.TargetFrameRate, window.WaitsForScreen);
        }
        while (!IsOver);

        Runtime.Current.Shutdown();
        return Runtime.Current.Program.ExitCode;
    }

    public void Dispose()
    {
        // In the reverse order of creation, because the device was built on the window's
        // functions.
        device.Dispose();
        window.Dispose();
    }

    /// <summary>In the background, if the game wants that, once its scripts have heard of it.</summary>
    static bool StandsStill()
    {
        var program = Runtime.Current.Program;
        // While HasNews is set, the loop keeps stepping, so that scripts hear of the pause before
        // everything halts.
        if (program.RunInBackground || !program.IsPaused || program.HasNews)
            return false;
        Runtime.Current.Audio.Mixer.IsHeld = true;
        Thread.Sleep(BackgroundPause);
        // Tells the clock to leave out the time slept, which would otherwise turn up in the next
        // frame.
        Runtime.Current.Clock.SkipPause();
        return true;
    }

    void SavePictures()
    {
        // With PictureFrame 0 the path is added when IsOver holds after the step, that is, in the
        // last frame.
        if (options.PicturePath != null && (options.PictureFrame > 0 ? Frame == options.PictureFrame : IsOver))
            pictures.Add(options.PicturePath);
        foreach (var path in pictures)
            File.WriteAllBytes(path, PictureFile.EncodePng(Runtime.Current.Rendering.ReadScreen()));
        pictures.Clear();
    }
}
