namespace Kelmo.Packer;

/// <summary>For whom the ground is made, in metres.</summary>
internal static class WalkerSize
{
    public const float Radius = 0.3f;
    public const float Height = 1.8f;
    public const float Step = 0.4f;

    /// <summary>Cosine of the steepest slope, 45 degrees, and a little more for rounding.</summary>
    public const float SteepestNormal = 0.7f;
}
