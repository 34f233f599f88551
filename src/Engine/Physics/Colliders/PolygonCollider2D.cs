using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// An area in the plane of its object, bounded by straight edges. It takes no part in the physics of solids.
/// </summary>
public sealed class PolygonCollider2D : SwitchableComponent
{
    /// <summary>The corners in the object's own space, in either direction round the area.</summary>
    [Stored]
    public Vector2[] Points { get; set; } = [];

    [Stored]
    public Vector2 Offset { get; set; }

    /// <summary>
    /// Whether the area covers a point of the world, seen along z. Where it covers itself twice, it has a hole.
    /// </summary>
    public bool Contains(Vector2 worldPoint)
    {
        var isInside = false;
        for (var (i, last) = (0, Points.Length - 1); i < Points.Length; last = i++)
        {
            var (a, b) = (ToWorld(Points[i]), ToWorld(Points[last]));
            if (a.Y > worldPoint.Y != b.Y > worldPoint.Y
                && worldPoint.X < (b.X - a.X) * (worldPoint.Y - a.Y) / (b.Y - a.Y) + a.X)
                isInside = !isInside;
        }

        return isInside && IsActiveAndEnabled;
    }

    Vector2 ToWorld(Vector2 point)
    {
        var world = Transform.PointToWorld(new Vector3(point + Offset, 0));
        return new Vector2(world.X, world.Y);
    }
}
