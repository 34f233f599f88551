namespace Kelmo.Engine;

internal enum UniformKind : byte
{
    Number,
    Integer,
    Vector2,
    Vector3,
    Vector4,
    Matrix,
    Texture,
    Cube,
}

/// <summary>A value that a linked program reads. Count is the length of an array, 1 for a single value.</summary>
internal readonly record struct Uniform(string Name, UniformKind Kind, int Location, int Count);
