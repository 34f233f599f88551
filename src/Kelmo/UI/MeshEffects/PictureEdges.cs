using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Tells the shader of one material where the pictures of a graphic end in its texture, and may give them room. Any other
/// material would fill that room with what lies beside them in the texture.
/// </summary>
public abstract class PictureEdges : UiMeshEffect
{
    internal abstract Material? Material { get; }

    private protected bool IsMaterialOn => Material is { } material && Graphic.OrNull()?.Material == material;

    /// <summary>A panel that is shown has a new canvas, which lets nothing extra through.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        OpenChannels();
    }

    protected override void OnCanvasChanged() => OpenChannels();

    private protected void OpenChannels()
    {
        if (Material != null && Graphic.OrNull()?.Canvas is { } canvas)
            canvas.ExtraChannels |= CanvasChannels.Uv1 | CanvasChannels.Uv2;
    }
}
