using Kelmo.Engine;

namespace Kelmo;

/// <summary>Without colours.</summary>
public class PostUIGrayMaterial : BasePostUIMaterial
{
    const string GrayKeyword = "GRAY";

    /// <summary>How bright. Counts from the first component on, and no later.</summary>
    public float luminance = 1;

    private protected override string ShaderFile => "PostUILuminance";

    private protected override void Fill(Material material)
    {
        material.SetFloat(UIShaderIds.LuminanceId, luminance);
        material.EnableKeyword(GrayKeyword);
    }
}
