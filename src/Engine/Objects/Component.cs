namespace Kelmo.Engine;

/// <summary>A part of a scene object. One made with <c>new</c> lives without an object; members that need one throw.</summary>
public partial class Component : EngineObject
{
    SceneObject? owner;
    ComponentType? ownType;
    bool wasCreated;
    bool wasObjectActive;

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

    public string Tag
    {
        get => SceneObject.Tag;
        set => SceneObject.Tag = value;
    }

    internal SceneObject? Owner => owner;

    internal ComponentType OwnType => ownType ??= ComponentType.Of(GetType());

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
        wasObjectActive |= owner is { Active: true };
        if (!wasCreated && !IsEnding && owner is { Active: true })
        {
            wasCreated = true;
            OnFirstActive();
        }

        var shouldRun = !IsEnding && owner is { Active: true } && IsSwitchedOn;
        if (shouldRun != IsRunning)
        {
            IsRunning = shouldRun;
            if (shouldRun)
                OnActivated();
            else
                OnDeactivated();
        }

        if (!wasObjectActive || owner is not { Active: false })
            return;
        wasObjectActive = false;
        OnObjectDeactivated();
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

    /// <summary>Runs when the object stops being active, also while the component is switched off.</summary>
    private protected virtual void OnObjectDeactivated()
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
