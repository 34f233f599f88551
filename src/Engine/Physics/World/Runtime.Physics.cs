namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    PhysicsScene? physics;

    public PhysicsSettings PhysicsSettings { get; } = new();

    /// <summary>Made when somebody first needs it: a program without colliders pays nothing.</summary>
    public PhysicsScene Physics => physics ??= new PhysicsScene(this);

    void StepPhysics()
    {
        if (PhysicsSettings.AutoSimulation)
            physics?.Step((float)Clock.FixedStep);
    }

    void ShowBodies() => physics?.ShowBodies((float)Clock.FixedFraction);

    void DragColliders() => physics?.PointerDrag.Update();
}
