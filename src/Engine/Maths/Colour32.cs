/*
 * Holds a colour as four bytes and converts to and from the float Colour. Equality and hash both
 * go through Packed, so they always agree.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A colour in four bytes, in the order in which pictures and vertices store them.</summary>
public struct Colour32(byte r, byte g, byte b, byte a = 255) : IEquatable<Colour32>
{
    public byte R = r;
    public byte G = g;
    public byte B = b;
    public byte A = a;

    /// <summary>
    /// Red is the lowest byte and alpha the highest: opaque red gives 0xFF0000FF.
    /// </summary>
    public readonly uint Packed => (uint)(R | G << 8 | B << 16 | A << 24);

    public readonly bool Equals(Colour32 other) => Packed == other.Packed;

    public override readonly bool Equals(object? other) => other is Colour32 colour && Equals(colour);

    public override readonly int GetHashCode() => (int)Packed;

    public override readonly string ToString() => $"({R}, {G}, {B}, {A})";

    public static implicit operator Colour(Colour32 colour) =>
        new Vector4(colour.R, colour.G, colour.B, colour.A) / 255;

    public static implicit operator Colour32(Colour colour) =>
        new(ToByte(colour.R), ToByte(colour.G), ToByte(colour.B), ToByte(colour.A));

    public static bool operator ==(Colour32 left, Colour32 right) => left.Equals(right);

    public static bool operator !=(Colour32 left, Colour32 right) => !left.Equals(right);

    /// <summary>
    /// Clamping comes before the cast, so 1.2 becomes 255 and cannot overflow the byte. 0.5 gives
    /// 127.5, which rounds to 128.
    /// </summary>
    static byte ToByte(float value) => (byte)MathF.Round(Math.Clamp(value, 0, 1) * 255);
}
