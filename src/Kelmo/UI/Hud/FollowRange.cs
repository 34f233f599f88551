using System.Numerics;

namespace Kelmo;

/// <summary>The cube in which markers show, and how they come and go. All followers share it.</summary>
sealed class FollowRange
{
    public static FollowRange Current => ClientParts.Of<FollowRange>();

    public Vector3 Centre { get; set; }

    /// <summary>0 shows all markers everywhere.</summary>
    public float HalfSize { get; set; }

    /// <summary>A marker at the edge does not come and go all the time.</summary>
    public float HideMargin { get; set; } = 2;

    /// <summary>In each frame.</summary>
    public float GrowStep { get; set; } = 0.1f;

    /// <summary>Along the axis where it is the longest.</summary>
    public float DistanceTo(Vector3 point)
    {
        var way = Vector3.Abs(point - Centre);
        return Math.Max(way.X, Math.Max(way.Y, way.Z));
    }
}
