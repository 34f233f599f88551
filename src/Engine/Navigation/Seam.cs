namespace Kelmo.Engine;

/// <summary>A stretch of a line of equal z that two areas share.</summary>
internal struct Seam
{
    public float Z;
    public float Left;
    public float Right;

    /// <summary>The areas where z is less and where it is greater, and their next seams on this line.</summary>
    public int Above;
    public int Below;
    public int NextOfAbove;
    public int NextOfBelow;

    /// <summary>A wall protrudes at this end, so that a shortest way may turn there.</summary>
    public bool TurnsLeft;
    public bool TurnsRight;
}
