/*
 * Holds a bone's position, rotation and scale as plain values, read from a node by Of, mixed by
 * Lerp, and merged part by part by Take.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A bone's place relative to its parent.</summary>
internal struct BonePose
{
    public Vector3 Position;
    public Quaternion Rotation;
    public Vector3 Scale;

    public static BonePose Of(Node node) =>
        new() { Position = node.LocalPosition, Rotation = node.LocalRotation, Scale = node.LocalScale };

    /// <summary>
    /// Quaternion.Lerp takes the short way and normalizes its result, so rotations of opposite sign
    /// blend well.
    /// </summary>
    public static BonePose Lerp(in BonePose from, in BonePose to, float fraction) => new()
    {
        Position = Vector3.Lerp(from.Position, to.Position, fraction),
        Rotation = Quaternion.Lerp(from.Rotation, to.Rotation, fraction),
        Scale = Vector3.Lerp(from.Scale, to.Scale, fraction),
    };

    /// <summary>Becomes like the other in some parts.</summary>
    public void Take(in BonePose other, BoneParts parts)
    {
        Position = Choose(parts, BoneParts.PositionX, other.Position, Position);
        if ((parts & BoneParts.Rotation) != 0)
            Rotation = other.Rotation;
        Scale = Choose(parts, BoneParts.ScaleX, other.Scale, Scale);
    }

    /// <param name="first">The flag of x; those of y and z follow.</param>
    static Vector3 Choose(BoneParts parts, BoneParts first, Vector3 moved, Vector3 present)
    {
        // Dividing by a single flag shifts its bit down to 0. For Rotation, ScaleX and ScaleZ, 8 +
        // 16 + 64 = 88, and 88 / 16 gives 5: Rotation drops out, and x and z are moved.
        var axes = (int)parts / (int)first & 7;
        return axes switch
        {
            0 => present,
            7 => moved,
            _ => new Vector3(
                (axes & 1) != 0 ? moved.X : present.X,
                (axes & 2) != 0 ? moved.Y : present.Y,
                (axes & 4) != 0 ? moved.Z : present.Z),
        };
    }
}
