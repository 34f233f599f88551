using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The answer to a search; one that is used again needs no new memory.</summary>
public sealed class NavigationWay
{
    public WayStatus Status { get; internal set; } = WayStatus.Invalid;

    internal List<Vector3> Corners { get; } = [];

    /// <summary>Copies the corners, both ends included, as far as there is room, and says how many.</summary>
    public int CopyCorners(Span<Vector3> into)
    {
        var count = Math.Min(into.Length, Corners.Count);
        for (var i = 0; i < count; i++)
            into[i] = Corners[i];
        return count;
    }
}
