/*
 * Holds a colour as four floats and computes through the implicit conversions to and from Vector4,
 * so each operator treats alpha like the other channels. Nothing here clamps; that happens on
 * conversion to Colour32.
 */
using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Red, green, blue and alpha; 0 to 1 is what a screen shows, but any number is kept.</summary>
public struct Colour(float r, float g, float b, float a = 1) : IEquatable<Colour>
{
    public float R = r;
    public float G = g;
    public float B = b;
    public float A = a;

    public static Colour White => new(1, 1, 1);

    public static Colour Black => new(0, 0, 0);

    /// <summary>
    /// All zeros, alpha included: the constructor's default alpha of 1 does not apply to default.
    /// </summary>
    public static Colour Clear => default;

    /// <summary>
    /// The fraction is not clamped: from 0 to 1, a fraction of 1.5 gives 1.5.
    /// </summary>
    public static Colour Lerp(Colour from, Colour to, float fraction) => Vector4.Lerp(from, to, fraction);

    public readonly bool Equals(Colour other) => this == other;

    public override readonly bool Equals(object? other) => other is Colour colour && this == colour;

    public override readonly int GetHashCode() => HashCode.Combine(R, G, B, A);

    public override readonly string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"({R:F3}, {G:F3}, {B:F3}, {A:F3})");

    public static implicit operator Vector4(Colour colour) => new(colour.R, colour.G, colour.B, colour.A);

    public static implicit operator Colour(Vector4 vector) => new(vector.X, vector.Y, vector.Z, vector.W);

    public static Colour operator +(Colour left, Colour right) => (Vector4)left + (Vector4)right;

    public static Colour operator -(Colour left, Colour right) => (Vector4)left - (Vector4)right;

    /// <summary>
    /// Channel by channel, so two alphas of 0.5 give 0.25.
    /// </summary>
    public static Colour operator *(Colour left, Colour right) => (Vector4)left * (Vector4)right;

    public static Colour operator *(Colour colour, float factor) => (Vector4)colour * factor;

    /// <summary>
    /// Exact comparison; colours that differ by a rounding error are unequal.
    /// </summary>
    public static bool operator ==(Colour left, Colour right) => (Vector4)left == (Vector4)right;

    public static bool operator !=(Colour left, Colour right) => !(left == right);
}
