namespace Kelmo.Engine;

/// <summary>How a voice sounds until the next frame.</summary>
/// <param name="Blend">The share that is folded to one channel and then spread by <paramref name="Left"/> and
/// <paramref name="Right"/>.</param>
internal readonly record struct VoiceSettings(
    float Pitch, bool IsLooping, float Gain, float Blend, float Left, float Right)
{
    /// <summary>What each channel of the clip adds to each ear.</summary>
    public (float LeftToLeft, float RightToLeft, float LeftToRight, float RightToRight) Gains
    {
        get
        {
            var straight = Gain * (1 - Blend);
            var (left, right) = (Gain * Blend * Left / 2, Gain * Blend * Right / 2);
            return (straight + left, left, right, straight + right);
        }
    }
}
