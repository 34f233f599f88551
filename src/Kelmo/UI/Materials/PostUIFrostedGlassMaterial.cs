using Kelmo.Engine;

namespace Kelmo;

public class PostUIFrostedGlassMaterial : BasePostUIMaterial
{
    const float Room = 8;

    static readonly int scaleId = Shader.PropertyId("_Scale");

    /// <summary>
    /// How far the glass scatters, in units of the canvas. Written here, it changes nothing that is shown.
    /// </summary>
    public float scale = 2;

    private protected override string ShaderFile => "PostUIFrostedGlass";

    private protected override float Reach => Room;

    public void SetScale(float value)
    {
        if (Shared is { } material)
            material.SetFloat(scaleId, scale = value);
    }

    private protected override void Fill(Material material) => material.SetFloat(scaleId, scale);
}
