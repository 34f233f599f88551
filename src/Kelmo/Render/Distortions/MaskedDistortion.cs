namespace Kelmo;

/// <summary>How the picture is distorted around some objects.</summary>
/// <param name="Delay">Seconds, like the duration.</param>
/// <param name="MaskDivisor">How much smaller than the screen the mask is.</param>
readonly record struct MaskedDistortion(
    float TimeFactor, float Strength, float Delay, float Duration, bool UsesAlpha, string? NoiseTexture,
    float MaskDivisor, float ScreenDivisor);
