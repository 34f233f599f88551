using Kelmo.Engine;

namespace Kelmo;

/// <summary>How a <see cref="BloomPyramid"/> glows.</summary>
/// <param name="Threshold">Brightness from which on there is a glow.</param>
/// <param name="SoftThreshold">Part of the threshold below it in which the glow begins.</param>
/// <param name="Most">Brightness that counts at most.</param>
/// <param name="Ratio">Below 0 the glow is wide, up to -1, above 0 it is high, up to 1.</param>
/// <param name="Diffusion">How far it reaches: one more doubles it, up to 10.</param>
/// <param name="Added">Colour that the glow takes on besides its own.</param>
/// <param name="IsFast">Fewer samples.</param>
readonly record struct BloomLook(
    float Threshold, float SoftThreshold, float Intensity, float Most, float Ratio, float Diffusion, Colour Added,
    bool IsFast)
{
    /// <summary>More than any picture stores.</summary>
    public static readonly float MostLight = ToLinear(65472);

    /// <summary>Of the values that scripts know: the threshold as a picture stores it, the intensity from 0 to 10.</summary>
    public static BloomLook Of(
        float intensity, float threshold, float softThreshold, float ratio, float diffusion, Colour added, bool isFast) =>
        new(ToLinear(threshold), softThreshold, MathF.Pow(2, intensity / 10) - 1, MostLight, ratio, diffusion, added, isFast);

    /// <summary>Brightness of light for the number that a picture stores; meant for numbers above 1, too.</summary>
    public static float ToLinear(float stored) =>
        stored <= 0.04045f ? stored / 12.92f : MathF.Pow((stored + 0.055f) / 1.055f, 2.4f);
}
