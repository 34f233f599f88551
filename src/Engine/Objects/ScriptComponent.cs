namespace Kelmo.Engine;

/// <summary>A component with behaviour: subclasses override the callbacks they need, the others cost nothing.</summary>
public partial class ScriptComponent : SwitchableComponent
{
    internal bool WasStarted { get; private set; }

    /// <summary>Place in the script loop, -1 outside it.</summary>
    internal int LoopIndex { get; set; } = -1;

    internal bool HasRoutines { get; set; }

    internal bool HasCalls { get; set; }

    /// <summary>Runs once, inside the call that adds the component to an active object.</summary>
    protected internal virtual void OnCreated()
    {
    }

    protected internal virtual void OnEnabled()
    {
    }

    /// <summary>Runs once, before the first frame step, and waits while the component is off.</summary>
    protected internal virtual void OnStart()
    {
    }

    /// <summary>Runs every frame.</summary>
    protected internal virtual void OnFrame()
    {
    }

    /// <summary>Runs every frame, after every frame callback and routine.</summary>
    protected internal virtual void OnLate()
    {
    }

    /// <summary>Runs every frame that is drawn, after all cameras: the place to call <see cref="ScreenGui"/>.</summary>
    protected internal virtual void OnGui()
    {
    }

    /// <summary>Runs at each fixed step of the clock.</summary>
    protected internal virtual void OnFixed()
    {
    }

    /// <summary>The program went to the background, or came back from it.</summary>
    protected internal virtual void OnPause(bool isPaused)
    {
    }

    protected internal virtual void OnFocus(bool hasFocus)
    {
    }

    /// <summary>The program ends; nobody can stop it any more.</summary>
    protected internal virtual void OnQuit()
    {
    }

    protected internal virtual void OnDisabled()
    {
    }

    /// <summary>Only for a component that was active once.</summary>
    protected internal virtual void OnDestroyed()
    {
    }

    /// <summary>Comes last, whether the component was ever active or not: it lets go of what it holds.</summary>
    protected internal virtual void OnEnded()
    {
    }

    internal void Start()
    {
        if (WasStarted || !IsRunning)
            return;
        WasStarted = true;
        Guard.Run(this, static script => script.OnStart());
    }

    private protected override void OnFirstActive() => Guard.Run(this, static script => script.OnCreated());

    private protected override void OnActivated()
    {
        Runtime.Current.Scripts.Add(this);
        Guard.Run(this, static script => script.OnEnabled());
    }

    private protected override void OnDeactivated()
    {
        Runtime.Current.Scripts.Remove(this);
        Guard.Run(this, static script => script.OnDisabled());
    }

    private protected override void OnRemoved() => Guard.Run(this, static script => script.OnDestroyed());

    private protected override void OnObjectDeactivated()
    {
        if (HasRoutines)
            Runtime.Current.Routines.StopAll(this);
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        OnObjectDeactivated();
        if (HasCalls)
            Runtime.Current.Calls.Cancel(this, null);
        Guard.Run(this, static script => script.OnEnded());
    }
}
