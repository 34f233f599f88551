namespace Kelmo;

/// <summary>Which frame of a sprite is seen at which time.</summary>
/// <param name="Frames">At least one.</param>
/// <param name="Rate">Frames a second, above 0.</param>
/// <param name="LoopStart">Only in the usual order: the frames before are seen once.</param>
/// <param name="LoopFrames">At least one; those after them are seen once, when the loops are over.</param>
/// <param name="LoopCount">0 is without end.</param>
readonly record struct SpriteTimes(
    SpritePlayMode Mode, int Frames, float Rate, bool Loops, int LoopStart, int LoopFrames, int LoopCount)
{
    /// <summary>How many frames are seen, one after the other; of loops without end one round counts.</summary>
    public int Total => Mode switch
    {
        SpritePlayMode.PINGPONG => 2 * Frames - 1,
        SpritePlayMode.DEFAULT when Loops && LoopCount > 0 => Frames + (LoopCount - 1) * LoopFrames,
        _ => Frames,
    };

    public bool Ends => !Loops || Mode == SpritePlayMode.DEFAULT && LoopCount > 0;

    public float Seconds => Total / Rate;

    /// <summary>How many rounds are over at that step.</summary>
    public int Round(int step) => Mode switch
    {
        SpritePlayMode.PINGPONG => Frames > 1 ? step / (2 * Frames - 2) : step,
        SpritePlayMode.DEFAULT when Loops => step < LoopStart ? 0
            : LoopCount > 0 ? Math.Min((step - LoopStart) / LoopFrames, LoopCount) : (step - LoopStart) / LoopFrames,
        _ => step / Frames,
    };

    public int Frame(int step)
    {
        switch (Mode)
        {
            case SpritePlayMode.INVERSE:
                return Frames - 1 - step % Frames;
            case SpritePlayMode.PINGPONG when Frames > 1:
                var place = step % (2 * Frames - 2);
                return place < Frames ? place : 2 * Frames - 2 - place;
            case SpritePlayMode.DEFAULT when Loops && step >= LoopStart:
                return LoopCount > 0 && Round(step) == LoopCount
                    ? Math.Min(step + (1 - LoopCount) * LoopFrames, Frames - 1)
                    : (LoopStart + (step - LoopStart) % LoopFrames) % Frames;
            default:
                return step % Frames;
        }
    }
}
