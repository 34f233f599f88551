using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One place where a link can be entered, and where it leads.</summary>
internal struct LinkEntry
{
    public Vector2 Start;
    public int StartArea;
    public Vector2 End;
    public int EndArea;

    /// <summary>What its length counts for.</summary>
    public float Cost;

    /// <summary>The next one of the area where it begins.</summary>
    public int Next;
}
