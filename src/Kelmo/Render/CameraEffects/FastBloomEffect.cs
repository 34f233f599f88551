/*
 * Makes a glow from a shrunken copy of the picture, blurs it in rounds of an upright and an across
 * pass, and combines it with the source. The glow texture goes by ref through each pass, and Draw
 * releases it after the last blit.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The cheapest glow, for cameras whose assets carry it.</summary>
public sealed class FastBloomEffect : ImageEffectBase
{
    const int Combine = 0, Shrink = 1, Upright = 2, Across = 3;

    /// <summary>More show no difference.</summary>
    const int MostRounds = 16;

    static readonly int Parameter = Shader.PropertyId("_Parameter");
    static readonly int Glow = Shader.PropertyId("_Glow");

    public float threshold = 0.25f;
    public float intensity = 0.75f;
    public float blurSize = 1;
    public Resolution resolution;
    public int blurIterations = 1;
    public BlurType blurType;

    public enum Resolution
    {
        Low = 0,
        High = 1,
    }

    public enum BlurType
    {
        Standard = 0,

        /// <summary>Fewer samples.</summary>
        Sgx = 1,
    }

    protected override void OnStart() => StopOnWeakDevice();

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        var divisor = resolution == Resolution.Low ? 4 : 2;
        // Needed before the shrink pass, which would otherwise run with the reach left on the
        // material by the last round of an earlier draw.
        Write(material, 0);
        var glow = PassChain.Begin(source, source.Width / divisor, source.Height / divisor, material, Shrink);
        // Sgx moves both blur passes on by two, from 2 and 3 to 4 and 5.
        var variant = blurType == BlurType.Standard ? 0 : 2;
        // With 0 or fewer iterations the glow is combined as it was shrunk.
        for (var round = 0; round < Math.Min(blurIterations, MostRounds); round++)
        {
            Write(material, round);
            PassChain.Continue(ref glow, material, Upright + variant);
            PassChain.Continue(ref glow, material, Across + variant);
        }

        material.SetTexture(Glow, glow);
        Graphics.Blit(source, destination, material, Combine);
        RenderTexture.ReleaseTemporary(glow);
    }

    void Write(Material material, int round)
    {
        // Halved at low resolution, where a pixel covers twice the width. With blurSize 1 the
        // rounds there reach 0.5, 1.5, 2.5 and so on.
        var reach = blurSize * (resolution == Resolution.Low ? 0.5f : 1) + round;
        material.SetVector(Parameter, new Vector4(reach, 0, threshold, intensity));
    }
}
