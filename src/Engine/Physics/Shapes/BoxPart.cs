/*
 * A box around its own middle, given by half its size, as the simulation and the queries need it:
 * mass, bounds, farthest corner and ray hit. The calculations share the extents, fixed at
 * construction. Measure, Farthest and OwnRayCast work in the box's own space, while
 * CalculateBoundingBox applies Turn and Place.
 */
using System.Numerics;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

internal sealed class BoxPart(Collider collider, Vector3 extents) : ConvexPart(collider)
{
    /// <summary>A flat box still has sides for the search of contacts.</summary>
    const float Thinnest = 1e-4f;

    /// <summary>
    /// The initializer reads the constructor's parameter, the methods this field. Extents of (1, 0,
    /// 2) become (1, 1e-4, 2).
    /// </summary>
    readonly Vector3 extents = Vector3.Max(extents, new Vector3(Thinnest));

    private protected override Vector3 Centre => default;

    public override MassShape Measure()
    {
        var squares = extents * extents;
        // Volume, centre and the inertia of a solid box for mass 1. Extents (1, 2, 3) give 48 and
        // (13/3, 10/3, 5/3).
        return new MassShape(
            8 * extents.X * extents.Y * extents.Z, default, MassShape.Diagonal(
                (squares.Y + squares.Z) / 3, (squares.X + squares.Z) / 3, (squares.X + squares.Y) / 3));
    }

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        var axes = System.Numerics.Matrix4x4.CreateFromQuaternion(orientation * (JQuaternion)Turn);
        // The rows are the box's turned axes; their absolute parts add up to the reach. A unit
        // cube of extents 1 turned 45° about z reaches 1.414 along x and y.
        var reach = Vector3.Abs(new Vector3(axes.M11, axes.M12, axes.M13)) * extents.X
            + Vector3.Abs(new Vector3(axes.M21, axes.M22, axes.M23)) * extents.Y
            + Vector3.Abs(new Vector3(axes.M31, axes.M32, axes.M33)) * extents.Z;
        var centre = (Vector3)position + Vector3.Transform(Place, orientation);
        box = new JBoundingBox(centre - reach, centre + reach);
    }

    /// <summary>
    /// The corner on the direction's side; (-2, 3, 5) picks (-x, y, z).
    /// </summary>
    private protected override Vector3 Farthest(Vector3 direction) => Vector3.CopySign(extents, direction);

    private protected override bool OwnRayCast(
        Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        var inverse = Slabs.Inverse(direction);
        var (first, second) = ((-extents - origin) * inverse, (extents - origin) * inverse);
        var (enter, leave) = (Vector3.Min(first, second), Vector3.Max(first, second));
        var axis = enter.X >= enter.Y && enter.X >= enter.Z ? 0 : enter.Y >= enter.Z ? 1 : 2;
        var near = enter[axis];
        // The ray is inside once it has entered all three slabs, so the latest entry counts and
        // must not lie behind the earliest exit. A start inside gives a negative entry and misses.
        // From x = -3 along +x with extent 1, it enters at 2 with normal (-1, 0, 0).
        if (!(near >= 0 && near < distance) || near > MathF.Min(leave.X, MathF.Min(leave.Y, leave.Z)))
            return false;
        distance = near;
        normal[axis] = -MathF.Sign(direction[axis]);
        return true;
    }
}
