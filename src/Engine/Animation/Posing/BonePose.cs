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

    public static BonePose Lerp(in BonePose from, in BonePose to, float fraction) => new()
    {
        Position = Vector3.Lerp(from.Position, to.Position, fraction),
        Rotation = Quaternion.Lerp(from.Rotation, to.Rotation, fraction),
        Scale = Vector3.Lerp(from.Scale, to.Scale, fraction),
    };
}
