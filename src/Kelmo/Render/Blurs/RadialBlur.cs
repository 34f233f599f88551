using Kelmo.Engine;

namespace Kelmo;

/// <summary>Blurs a picture outwards from its middle, as speed does.</summary>
static class RadialBlur
{
    public const string ShaderFile = nameof(RadialBlur);

    const int Smear = 0, Combine = 1;

    static readonly int Distance = Shader.PropertyId("_Distance");
    static readonly int Strength = Shader.PropertyId("_Strength");
    static readonly int Blurred = Shader.PropertyId("_Blurred");

    /// <param name="distance">How far light is smeared; with 0 the picture stays as it is.</param>
    /// <param name="strength">How soon the blur takes over, away from the middle.</param>
    /// <param name="divisor">How much smaller the picture is while it is blurred.</param>
    public static void Draw(
        RenderTexture source, RenderTexture destination, Material material, float distance, float strength, int divisor)
    {
        if (distance == 0)
        {
            Graphics.Blit(source, destination);
            return;
        }

        material.SetFloat(Distance, distance);
        material.SetFloat(Strength, strength);
        var small = PassChain.Smaller(source, divisor);
        Graphics.Blit(source, small, material, Smear);
        material.SetTexture(Blurred, small);
        Graphics.Blit(source, destination, material, Combine);
        RenderTexture.ReleaseTemporary(small);
    }
}
