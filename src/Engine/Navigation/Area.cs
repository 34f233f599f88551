using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A piece of the ground, or what obstacles have left of it.</summary>
internal struct Area
{
    /// <summary>None when an obstacle covers it or it was cut up.</summary>
    public Vector2[] Corners;

    /// <summary>Knows the heights.</summary>
    public int Piece;

    /// <summary>Least and greatest z.</summary>
    public float Top;
    public float Bottom;

    /// <summary>First seam on the line where z is least, and on the one where it is greatest; -1 for none.</summary>
    public int Above;
    public int Below;

    /// <summary>Areas of equal number are joined without links.</summary>
    public int Island;

    /// <summary>First link that begins here, -1 for none.</summary>
    public int Links;
}
