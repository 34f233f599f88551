/*
 * Packs any kind of property into one comparable struct: numbers and vectors lie in Vector, whole
 * numbers also in Integer, and textures, buffers and arrays in Reference.
 */
using System.Numerics;

namespace Kelmo.Engine;

internal enum PropertyKind : byte
{
    None,
    Number,
    Integer,
    Vector,
    Texture,

    /// <summary>One matrix or more.</summary>
    Matrices,
    Numbers,
    Vectors,
}

/// <summary>One value of a material, block or the global store.</summary>
internal readonly record struct PropertyValue(PropertyKind Kind, Vector4 Vector, int Integer = 0, object? Reference = null)
{
    public static PropertyValue Of(float value) => new(PropertyKind.Number, new Vector4(value, 0, 0, 0));

    /// <summary>
    /// Vector.X alone would round large numbers: 16777217 becomes 16777216 as a float, while
    /// Integer stays exact.
    /// </summary>
    public static PropertyValue Of(int value) => new(PropertyKind.Integer, new Vector4(value, 0, 0, 0), value);

    public static PropertyValue Of(Vector4 value) => new(PropertyKind.Vector, value);

    public static PropertyValue Of(Texture? value) => new(PropertyKind.Texture, default, 0, value);

    public static PropertyValue Of(GpuBuffer? value) => new(PropertyKind.None, default, 0, value);

    /// <summary>
    /// Holds the array itself, and equality compares it by reference, not by content.
    /// </summary>
    public static PropertyValue Of(Array value, PropertyKind kind) => new(kind, default, 0, value);
}
