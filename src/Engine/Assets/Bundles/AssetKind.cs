namespace Kelmo.Engine;

/// <summary>What an entry of a bundle holds. The numbers are part of the format.</summary>
public enum AssetKind : byte
{
    Text = 0,
    Manifest = 1,
    Texture = 2,
    Mesh = 3,
    Shader = 4,
    Material = 5,
    Sprite = 6,
    Font = 7,
    Sound = 8,
    Clip = 9,
    Controller = 10,
    Template = 11,
    Scene = 12,

    /// <summary>A class that a program part above the engine brings.</summary>
    Data = 13,

    Navigation = 14,
}
