namespace Kelmo.Engine;

/// <summary>Base of everything on a canvas. Its stored values stay readable after destruction.</summary>
public class UiComponent : ScriptComponent
{
    public virtual bool IsActive() => IsActiveAndEnabled;

    public bool IsDestroyed() => !IsAlive;

    /// <summary>Size or pivot of the own rectangle changed.</summary>
    protected internal virtual void OnRectChanged()
    {
    }

    /// <summary>This object or one above it got another parent.</summary>
    protected internal virtual void OnParentChanged()
    {
    }

    /// <summary>A child came, went, changed its place among the others or was switched on or off.</summary>
    protected internal virtual void OnChildrenChanged()
    {
    }

    /// <summary>The nearest canvas is another one, or that canvas changed its root, its scale or its sorting.</summary>
    protected internal virtual void OnCanvasChanged()
    {
    }

    /// <summary>A group above changed what it allows.</summary>
    protected internal virtual void OnGroupChanged()
    {
    }

    /// <summary>A canvas above was switched off, and everything on it is out of sight.</summary>
    internal virtual void OnCanvasHidden()
    {
    }

    internal UiRect? OwnRect => Owner?.Transform as UiRect;

    /// <summary>Turns a plain transform of the object into a rectangle.</summary>
    private protected void RequireRect() => SceneObject.AddComponent(typeof(UiRect));
}
