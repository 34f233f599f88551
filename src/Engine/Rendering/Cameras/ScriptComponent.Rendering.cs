namespace Kelmo.Engine;

public partial class ScriptComponent
{
    /// <summary>On a camera's object: runs before it is drawn, and may still change its target, matrices and settings.</summary>
    protected internal virtual void OnBeforeRender()
    {
    }

    /// <summary>On a camera's object: runs when it has drawn. The active target is what it drew into.</summary>
    protected internal virtual void OnAfterRender()
    {
    }

    /// <summary>
    /// On a camera's object: takes the finished picture to the destination. Passes run in component order; one that
    /// draws nothing is replaced by a copy.
    /// </summary>
    protected internal virtual void OnPicture(RenderTexture source, RenderTexture destination)
    {
    }

    /// <summary>On a renderer's object: some camera saw it in this frame and none did in the last.</summary>
    protected internal virtual void OnVisible()
    {
    }

    protected internal virtual void OnInvisible()
    {
    }
}
