/*
 * Dissolves a graphic through the material that its class shares. The setters write straight into
 * that material, so a call shows on all graphics that use it, and does nothing while there is
 * none. Fill is not overridden, so the shader's defaults hold until a setter runs.
 */
using Kelmo.Engine;

namespace Kelmo;

public class PostUIDissolveMaterial : BasePostUIMaterial
{
    static readonly int glowId = Shader.PropertyId("_DissolveGlow");
    static readonly int patternId = Shader.PropertyId("_DissolvePattern");

    private protected override string ShaderFile => "PostUIDissolve";

    /// <summary>
    /// Zero, unlike the base's -1, still makes Apply mark the picture's edges.
    /// </summary>
    private protected override float Reach => 0;

    /// <summary>From 0, whole, to 1, gone.</summary>
    public void SetFloatA(float value) => Set(ShaderRegistry.DissolveAmountId, value);

    /// <summary>How bright the edge glows.</summary>
    public void SetFloatB(float value) => Set(glowId, value);

    /// <summary>A picture whose dark parts go first, in place of grains.</summary>
    public void SetTextureFromBundle(string bundle, string asset)
    {
        if (Shared is not { } material)
            return;
        if (Find(bundle, asset) is { } texture)
            material.SetTexture(patternId, texture);
        else
            ClientLog.Warning("There is no picture {1} in {0} to dissolve by", bundle, asset);
    }

    void Set(int id, float value)
    {
        if (Shared is { } material)
            material.SetFloat(id, value);
    }

    static Texture2D? Find(string bundle, string asset)
    {
        try
        {
            return (UIResManager.Current.GetTexture(bundle, asset) as Texture2D).OrNull();
        }
        catch (FileNotFoundException)
        {
            // A missing file counts as no picture: the caller warns and keeps the earlier pattern.
            return null;
        }
    }
}
