namespace Kelmo.Engine;

/// <summary>The engine's systems and the order of a frame. Static faces (clock, screen, physics) forward to it.</summary>
internal sealed partial class Runtime
{
    static Runtime? current;

    /// <summary>One frame. Each system has its line here, in its place.</summary>
    static readonly Action<Runtime>[] Frame =
    [
        static runtime => runtime.Clock.BeginFrame(),
        static runtime => runtime.Input.BeginFrame(),
        static runtime => runtime.Program.DeliverMessages(),
        static runtime => runtime.Bundles.FinishRequests(),
        static runtime => runtime.Scenes.RunWaiting(),

        static runtime => runtime.Clock.RunFixedSteps(runtime.fixedStep),
        static runtime => runtime.ShowBodies(),

        static runtime => runtime.Scripts.StartNew(),
        static runtime => runtime.DragColliders(),
        static runtime => runtime.Scripts.Run(ScriptCallbacks.OnFrame, static script => script.OnFrame()),
        static runtime => runtime.Calls.Run(),
        static runtime => runtime.Routines.Run(),
        static runtime => runtime.Animations.AdvanceFrame(),
        static runtime => runtime.Particles.Advance(),
        static runtime => runtime.Tweens.Advance(TweenUpdate.Frame),

        static runtime => runtime.Scripts.Run(ScriptCallbacks.OnLate, static script => script.OnLate()),
        static runtime => runtime.Tweens.Advance(TweenUpdate.Late),
        static runtime => runtime.Audio.Update((float)runtime.Clock.UnscaledFrameTime),
        static runtime => runtime.Videos.Update(),

        static runtime => runtime.Program.AnnounceRender(),
        static runtime => runtime.Canvases.Update(),
        static runtime => runtime.Rendering.DrawFrame(),
        static runtime => runtime.Gui.Draw(),
        static runtime => runtime.Clock.CountRenderedFrame(),

        static runtime => runtime.Destroys.Run(),
        static runtime => runtime.Scripts.CloseHoles(),
        static runtime => runtime.Preferences.Save(),
        static runtime => runtime.Program.DecideQuit(),
    ];

    static readonly Action<Runtime>[] FixedStep =
    [
        static runtime => runtime.Scripts.Run(ScriptCallbacks.OnFixed, static script => script.OnFixed()),
        static runtime => runtime.Animations.AdvanceFixed(),
        static runtime => runtime.Tweens.Advance(TweenUpdate.Fixed),
        static runtime => runtime.StepPhysics(),
    ];

    readonly Action fixedStep;

    Runtime() => fixedStep = () => Run(FixedStep);

    public static Runtime Current => current ??= new Runtime();

    public ObjectRegistry Objects { get; } = new();
    public TagIndex Tags { get; } = new();
    public SceneSystem Scenes { get; } = new();
    public MovedNodes Moves { get; } = new();
    public ScriptLoop Scripts { get; } = new();
    public RoutineList Routines { get; } = new();
    public DelayedCalls Calls { get; } = new();
    public FrameClock Clock { get; } = new();
    public DestroyQueue Destroys { get; } = new();
    public InputState Input { get; } = new();
    public ProgramState Program { get; } = new();
    public PreferenceFile Preferences { get; } = new();

    /// <summary>Null before first use: other threads must not be the ones to start the engine.</summary>
    public static Runtime? Existing => current;

    /// <summary>Forgets every object and system: the next use starts an empty world, or goes on with one kept aside.</summary>
    public static void Reset(Runtime? next = null) => current = next;

    /// <summary>One frame, without drawing when there is no device.</summary>
    public void Step() => Run(Frame);

    /// <summary>The program's end: last messages, then every object's.</summary>
    public void Shutdown()
    {
        Program.AnnounceEnd();
        Scenes.EndAll();
        Audio.Close();
        Preferences.Save();
    }

    /// <summary>A system that fails is logged, the others go on.</summary>
    void Run(Action<Runtime>[] parts)
    {
        foreach (var part in parts)
            Guard.Run(this, part);
    }
}
