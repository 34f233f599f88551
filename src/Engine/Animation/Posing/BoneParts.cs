namespace Kelmo.Engine;

/// <summary>What clips move of a bone. The rest belongs to whoever else moves the object.</summary>
[Flags]
internal enum BoneParts : byte
{
    None = 0,
    PositionX = 1 << 0,
    PositionY = 1 << 1,
    PositionZ = 1 << 2,
    Rotation = 1 << 3,
    ScaleX = 1 << 4,
    ScaleY = 1 << 5,
    ScaleZ = 1 << 6,
    Position = PositionX | PositionY | PositionZ,
    Scale = ScaleX | ScaleY | ScaleZ,
}
