namespace Kelmo.Engine;

/// <summary>Something that happened on a canvas, as handlers get it.</summary>
public abstract class UiEventBase
{
    public virtual void Reset() => Used = false;

    /// <summary>Tells later receivers that somebody has acted on it.</summary>
    public virtual void Use() => Used = true;

    public virtual bool Used { get; private protected set; }
}
