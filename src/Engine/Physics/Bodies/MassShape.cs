using System.Numerics;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

/// <summary>How mass is spread: volume, centre, and the inertia about the centre for a mass of 1.</summary>
internal readonly record struct MassShape(float Volume, Vector3 Centre, JMatrix Inertia)
{
    public static JMatrix Diagonal(float x, float y, float z) => new(x, 0, 0, 0, y, 0, 0, 0, z);

    /// <summary>From an inertia about the origin for a mass like the volume.</summary>
    public static MassShape AboutOrigin(float volume, Vector3 centre, JMatrix inertia) =>
        new(volume, centre, inertia * (1 / volume) - OfPoint(centre));

    public static MassShape Combine(IEnumerable<MassShape> shapes)
    {
        var all = shapes.ToArray();
        var volume = all.Sum(static shape => shape.Volume);
        if (!(volume > 0))
            return new MassShape(0, all.Length == 0 ? default : all[0].Centre, Diagonal(1, 1, 1));
        var centre = all.Aggregate(Vector3.Zero, (sum, shape) => sum + shape.Centre * (shape.Volume / volume));
        var inertia = all.Aggregate(JMatrix.Zero, (sum, shape) =>
            sum + (shape.Inertia + OfPoint(shape.Centre - centre)) * (shape.Volume / volume));
        return new MassShape(volume, centre, inertia);
    }

    /// <summary>The same shape at a place in a body.</summary>
    public MassShape Placed(Vector3 place, Quaternion turn)
    {
        var axes = JMatrix.CreateFromQuaternion(turn);
        return new MassShape(
            Volume, place + Vector3.Transform(Centre, turn), JMatrix.MultiplyTransposed(axes * Inertia, axes));
    }

    /// <summary>The axes along which the inertia has no cross terms, and its values there.</summary>
    public (Vector3 Values, Quaternion Axes) Principal()
    {
        var axes = Quaternion.Identity;
        var matrix = Inertia;
        for (var round = 0; round < 24; round++)
        {
            var (xy, xz, yz) = (MathF.Abs(matrix.M12), MathF.Abs(matrix.M13), MathF.Abs(matrix.M23));
            var largest = MathF.Max(xy, MathF.Max(xz, yz));
            if (!(largest > 1e-7f * matrix.Trace()))
                break;
            var turn = largest == xy ? About(Vector3.UnitZ, matrix.M11, matrix.M22, matrix.M12)
                : largest == xz ? About(-Vector3.UnitY, matrix.M11, matrix.M33, matrix.M13)
                : About(Vector3.UnitX, matrix.M22, matrix.M33, matrix.M23);
            axes = Quaternion.Normalize(axes * turn);
            var rotation = JMatrix.CreateFromQuaternion(axes);
            matrix = JMatrix.TransposedMultiply(rotation, Inertia * rotation);
        }

        return (new Vector3(matrix.M11, matrix.M22, matrix.M33), axes);
    }

    /// <summary>What a mass of 1 at a point adds.</summary>
    static JMatrix OfPoint(Vector3 at) => new(
        at.Y * at.Y + at.Z * at.Z, -at.X * at.Y, -at.X * at.Z,
        -at.X * at.Y, at.X * at.X + at.Z * at.Z, -at.Y * at.Z,
        -at.X * at.Z, -at.Y * at.Z, at.X * at.X + at.Y * at.Y);

    /// <summary>The turn in the plane of two axes that takes away their cross term.</summary>
    static Quaternion About(Vector3 axis, float first, float second, float cross) =>
        Quaternion.CreateFromAxisAngle(axis, MathF.Atan2(2 * cross, first - second) / 2);
}
