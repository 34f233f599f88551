/*
 * Blurs a graphic through the material its class shares, which takes the fields only when it is
 * made.
 */
using Kelmo.Engine;

namespace Kelmo;

public class PostUIBlurMaterial : BasePostUIMaterial
{
    const float UnitsPerFactor = 5;

    /// <summary>Looks at fewer pixels.</summary>
    public bool IsFastBlur = true;

    public float blurFactor = 1;
    public float luminance = 1;

    private protected override string ShaderFile => "PostUIBlur";

    /// <summary>
    /// Apply reads this from its own component each time: a factor of 2 gives 10 units.
    /// </summary>
    private protected override float Reach => blurFactor * UnitsPerFactor;

    private protected override void Fill(Material material)
    {
        if (IsFastBlur)
            material.EnableKeyword(UIShaderIds.FastBlurKeyword);
        material.SetFloat(UIShaderIds.BlurFactorId, blurFactor);
        material.SetFloat(UIShaderIds.LuminanceId, luminance);
    }
}
