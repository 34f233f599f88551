namespace Kelmo.Engine;

/// <summary>A part of a scene object. One made with <c>new</c> lives without an object; members that need one throw.</summary>
public partial class Component : EngineObject
{
    SceneObject? owner;
    bool wasCreated;

    public SceneObject SceneObject =>
        owner ?? throw new InvalidOperationException($"{GetType().Name} is on no scene object");

    public Transform Transform => SceneObject.Transform;

    public override string Name
    {
        get => owner is null ? base.Name : owner.Name;
        set
        {
            if (owner is null)
                base.Name = value;
            else
                owner.Name = value;
        }
    }

    internal SceneObject? Owner => owner;

    /// <summary>True between the activation and the deactivation steps: attached, on, and its object active.</summary>
    internal bool IsRunning { get; private set; }

    internal virtual bool IsSwitchedOn => true;

    internal void Attach(SceneObject target)
    {
        owner = target;
        OnAttached();
    }

    /// <summary>Brings the running state in line with the switches. Called after each of them changed.</summary>
    internal void Refresh()
    {
        if (!wasCreated && IsAlive && owner is { Active: true })
        {
            wasCreated = true;
            OnFirstActive();
        }

        var shouldRun = IsAlive && owner is { Active: true } && IsSwitchedOn;
        if (shouldRun == IsRunning)
            return;
        IsRunning = shouldRun;
        if (shouldRun)
            OnActivated();
        else
            OnDeactivated();
    }

    private protected virtual void OnAttached()
    {
    }

    /// <summary>Runs once, when the object is active for the first time, also while the component is switched off.</summary>
    private protected virtual void OnFirstActive()
    {
    }

    private protected virtual void OnActivated()
    {
    }

    private protected virtual void OnDeactivated()
    {
    }

    private protected override void OnEnd()
    {
        if (IsRunning)
        {
            IsRunning = false;
            OnDeactivated();
        }

        if (wasCreated)
            OnRemoved();
        owner?.Forget(this);
    }

    /// <summary>Runs when a component that was active once is destroyed.</summary>
    private protected virtual void OnRemoved()
    {
    }
}
