namespace Kelmo.Packer;

/// <summary>The ground in one cell, at one height.</summary>
internal struct Floor
{
    public float Height;

    /// <summary>The next one below in the same cell, -1 for none.</summary>
    public int Next;

    public bool IsFree;

    /// <summary>There is other ground above it.</summary>
    public bool IsCovered;

    /// <summary>The lowest part of anything that stands on the ground and is too high to step on.</summary>
    public float Roof;
    public bool IsUnderTop;

    /// <summary>Less the top sides there: above 0 inside of a thing, if its top is above.</summary>
    public int UndersidesBelow;

    /// <summary>The floors one can step to: left, right, above and below on a map; -1 for none.</summary>
    public int Left;
    public int Right;
    public int Above;
    public int Below;

    /// <summary>From the edge of the ground, in halves of a cell.</summary>
    public int Distance;}
