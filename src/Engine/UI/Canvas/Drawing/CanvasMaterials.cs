namespace Kelmo.Engine;

/// <summary>The materials that graphics share unless they bring their own.</summary>
internal sealed class CanvasMaterials
{
    readonly List<(Material Material, Shader Shader)> all = [];

    public Material Standard => field ??= Make("Ui");

    public Material SplitAlpha => field ??= Make("UiSplitAlpha");

    /// <summary>Draws into the stencil only.</summary>
    public Material Mask => field ??= Make("UiMask");

    /// <summary>Who changes the material of one graphic may not know that all others are drawn with it too.</summary>
    public void Restore()
    {
        foreach (var (material, shader) in all)
        {
            if (!material.Restore(shader))
                continue;
            Runtime.Current.Rendering.LogOnce(
                $"{material} stays as it was, for all graphics share it: give the one that shall look different a copy");
        }
    }

    Material Make(string file)
    {
        var shader = Runtime.Current.Rendering.Shaders.Own(file);
        var material = new Material(shader).ForAll();
        all.Add((material, shader));
        return material;
    }
}
