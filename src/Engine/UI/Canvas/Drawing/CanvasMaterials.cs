namespace Kelmo.Engine;

/// <summary>The materials that graphics share unless they bring their own.</summary>
internal sealed class CanvasMaterials
{
    public Material Standard => field ??= Make("Ui");

    public Material SplitAlpha => field ??= Make("UiSplitAlpha");

    /// <summary>Draws into the stencil only.</summary>
    public Material Mask => field ??= Make("UiMask");

    static Material Make(string shader) => new Material(Runtime.Current.Rendering.Shaders.Own(shader)).ForAll();
}
