namespace Kelmo.Engine;

/// <summary>The engine's systems and the order of a frame. Static faces (clock, screen, physics) forward to it.</summary>
internal sealed partial class Runtime
{
    static Runtime? current;

    readonly Action fixedStep;

    Runtime() => fixedStep = RunFixedStep;

    public static Runtime Current => current ??= new Runtime();

    public ObjectRegistry Objects { get; } = new();
    public MovedNodes Moves { get; } = new();
    public ScriptLoop Scripts { get; } = new();
    public FrameClock Clock { get; } = new();
    public DestroyQueue Destroys { get; } = new();

    /// <summary>Forgets every object and system: the next use starts an empty world.</summary>
    public static void Reset() => current = null;

    /// <summary>One frame, without drawing when there is no device.</summary>
    public void Step()
    {
        Clock.BeginFrame();
        Clock.RunFixedSteps(fixedStep);
        Scripts.StartNew();
        Scripts.Run(StepCallbacks.Frame, static script => script.OnFrame());
        Scripts.Run(StepCallbacks.Late, static script => script.OnLate());
        Destroys.Run();
    }

    void RunFixedStep() => Scripts.Run(StepCallbacks.Fixed, static script => script.OnFixed());
}
