using System.Numerics;

namespace Kelmo;

/// <summary>An area that is crossed by a jump from its entry to its exit.</summary>
internal sealed record JumpRegion(Vector2 Entry, Vector2 Exit, bool IsSpecial)
{
    /// <summary>Keeps the number of a region that could not be read; nothing is near it.</summary>
    public static readonly JumpRegion Missing = new(new Vector2(float.NaN), new Vector2(float.NaN), false);
}
