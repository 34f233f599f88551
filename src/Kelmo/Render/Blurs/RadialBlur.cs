using Kelmo.Engine;

namespace Kelmo;

/// <summary>Blurs a picture outwards from its middle, as speed does.</summary>
static class RadialBlur
{
    public const string ShaderFile = nameof(RadialBlur);
    public const float UsualStrength = 2.94f;

    const int Smear = 0, Combine = 1;
    const float LeastStrength = 0.00001f;

    static readonly int Distance = Shader.PropertyId("_Distance");
    static readonly int Strength = Shader.PropertyId("_Strength");
    static readonly int Blurred = Shader.PropertyId("_Blurred");

    /// <summary>For a blur that begins, 0 stands for the usual one.</summary>
    public static float StrengthFor(float wish) => wish > LeastStrength ? wish : UsualStrength;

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
