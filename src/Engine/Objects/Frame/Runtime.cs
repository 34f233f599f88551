namespace Kelmo.Engine;

/// <summary>The engine's systems and the order of a frame. Static faces (clock, screen, physics) forward to it.</summary>
internal sealed partial class Runtime
{
    static Runtime? current;

    readonly Action fixedStep;

    Runtime() => fixedStep = RunFixedStep;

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

    /// <summary>Forgets every object and system: the next use starts an empty world.</summary>
    public static void Reset() => current = null;

    /// <summary>One frame, without drawing when there is no device. Each system has its line here, in its place.</summary>
    public void Step()
    {
        Clock.BeginFrame();
        Input.BeginFrame();
        Program.DeliverMessages();
        Bundles.FinishRequests();
        Scenes.RunWaiting();

        Clock.RunFixedSteps(fixedStep);
        ShowBodies();

        Scripts.StartNew();
        DragColliders();
        Scripts.Run(ScriptCallbacks.OnFrame, static script => script.OnFrame());
        Calls.Run();
        Routines.Run();
        Animations.AdvanceFrame();
        Particles.Advance();
        Tweens.Advance(TweenUpdate.Frame);

        Scripts.Run(ScriptCallbacks.OnLate, static script => script.OnLate());
        Tweens.Advance(TweenUpdate.Late);
        Audio.Update((float)Clock.UnscaledFrameTime);
        Videos.Update();

        Program.AnnounceRender();
        Canvases.Update();
        Rendering.DrawFrame();
        Clock.CountRenderedFrame();

        Destroys.Run();
        Scripts.CloseHoles();
        Preferences.Save();
        Program.DecideQuit();
    }

    /// <summary>The program's end: last messages, then every object's.</summary>
    public void Shutdown()
    {
        Program.AnnounceEnd();
        Scenes.EndAll();
        Audio.Close();
        Preferences.Save();
    }

    void RunFixedStep()
    {
        Scripts.Run(ScriptCallbacks.OnFixed, static script => script.OnFixed());
        Animations.AdvanceFixed();
        Tweens.Advance(TweenUpdate.Fixed);
        StepPhysics();
    }
}
