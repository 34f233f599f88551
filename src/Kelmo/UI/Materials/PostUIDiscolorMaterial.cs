using Kelmo.Engine;

namespace Kelmo;

public class PostUIDiscolorMaterial : BasePostUIMaterial
{
    static readonly int scaleId = Shader.PropertyId("_Scale");

    /// <summary>How much of the colours is left, from 0 to 1. Written here, it changes nothing that is shown.</summary>
    public float scale;

    private protected override string ShaderFile => "PostUIDiscolor";

    public void SetScale(float value)
    {
        if (Shared is { } material)
            material.SetFloat(scaleId, scale = value);
    }

    private protected override void Fill(Material material) => material.SetFloat(scaleId, scale);
}
