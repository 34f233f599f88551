/*
 * Writes the brightness once, when the shared material of the class is made; later changes to the
 * field show nothing.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Brighter or darker.</summary>
public class PostUILuminanceMaterial : BasePostUIMaterial
{
    public float luminance = 1;

    private protected override string ShaderFile => "PostUILuminance";

    private protected override void Fill(Material material) => material.SetFloat(UIShaderIds.LuminanceId, luminance);
}
