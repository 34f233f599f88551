namespace Kelmo.Engine;

/// <summary>Motions that a rigid body does not make by itself, along and about the world's axes.</summary>
[Flags]
public enum BodyConstraints
{
    None = 0,
    PositionX = 1,
    PositionY = 2,
    PositionZ = 4,
    Position = 7,
    RotationX = 8,
    RotationY = 16,
    RotationZ = 32,
    Rotation = 56,
    All = 63,
}
