/*
 * Keeps one corner and a signed size and works out the rest from them. Position and Centre move
 * the rectangle, while the setters of the Min and Max edges hold the opposite edge still and
 * change the size. Contains and Overlaps take the sizes as positive unless allowInverse sends them
 * through IsWithin or Upright. The operators and Equals compare the same four fields and differ
 * over NaN.
 */
using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A rectangle from its lower left corner. Negative sizes are allowed and kept.</summary>
public struct Rect : IEquatable<Rect>
{
    public Rect(Rect source) => this = source;

    public Rect(Vector2 position, Vector2 size)
        : this(position.X, position.Y, size.X, size.Y)
    {
    }

    public Rect(float x, float y, float width, float height) => Set(x, y, width, height);

    public static Rect Zero => default;

    public float X;
    public float Y;

    public Vector2 Position
    {
        readonly get => new(X, Y);
        set => (X, Y) = (value.X, value.Y);
    }

    public Vector2 Centre
    {
        readonly get => new(X + Width * 0.5f, Y + Height * 0.5f);
        // Uses the present size, so set Size first: resizing later keeps X and Y and shifts the
        // middle.
        set => (X, Y) = (value.X - Width * 0.5f, value.Y - Height * 0.5f);
    }

    public Vector2 MinCorner
    {
        readonly get => new(X, Y);
        set => (MinX, MinY) = (value.X, value.Y);
    }

    public Vector2 MaxCorner
    {
        readonly get => new(MaxX, MaxY);
        set => (MaxX, MaxY) = (value.X, value.Y);
    }

    public float Width;
    public float Height;

    public Vector2 Size
    {
        readonly get => new(Width, Height);
        set => (Width, Height) = (value.X, value.Y);
    }

    public float MinX
    {
        readonly get => X;
        // The right side is worked out before X changes, so MaxX is still the old edge. With X 2
        // and Width 3, setting 4 leaves Width 1, and setting 6 leaves Width -1.
        set => (X, Width) = (value, MaxX - value);
    }

    public float MinY
    {
        readonly get => Y;
        set => (Y, Height) = (value, MaxY - value);
    }

    public float MaxX
    {
        readonly get => X + Width;
        set => Width = value - X;
    }

    public float MaxY
    {
        readonly get => Y + Height;
        set => Height = value - Y;
    }

    public static Rect MinMax(float xMin, float yMin, float xMax, float yMax) => new(xMin, yMin, xMax - xMin, yMax - yMin);

    /// <summary>Coordinates outside 0 to 1 give a point on the edge.</summary>
    public static Vector2 NormalizedToPoint(Rect rect, Vector2 coordinates) => new(
        rect.X + (rect.MaxX - rect.X) * Clamp01(coordinates.X),
        rect.Y + (rect.MaxY - rect.Y) * Clamp01(coordinates.Y));

    public static Vector2 PointToNormalized(Rect rect, Vector2 point) => new(
        Fraction(rect.X, rect.MaxX, point.X),
        Fraction(rect.Y, rect.MaxY, point.Y));

    public static bool Equal(Rect left, Rect right) =>
        left.X == right.X && left.Y == right.Y && left.Width == right.Width && left.Height == right.Height;

    public void Set(float x, float y, float width, float height) => (X, Y, Width, Height) = (x, y, width, height);

    /// <summary>The lower and left edges are inside, the others are not.</summary>
    public readonly bool Contains(Vector2 point) =>
        point.X >= X && point.X < MaxX && point.Y >= Y && point.Y < MaxY;

    public readonly bool Contains(Vector3 point) => Contains(new Vector2(point.X, point.Y));

    /// <summary>
    /// Without allowInverse a negative width or height holds no point, as MaxX or MaxY then lies
    /// below the start. z never counts.
    /// </summary>
    public readonly bool Contains(Vector3 point, bool allowInverse) => allowInverse
        ? IsWithin(X, Width, point.X) && IsWithin(Y, Height, point.Y)
        : Contains(point);

    /// <summary>Rectangles that only share an edge do not overlap.</summary>
    public readonly bool Overlaps(Rect other, bool allowInverse = false)
    {
        if (allowInverse)
            return Upright(this).Overlaps(Upright(other));
        return other.MaxX > X && other.X < MaxX && other.MaxY > Y && other.Y < MaxY;
    }

    /// <summary>
    /// Mixes the fields that Equals compares. They can change, so a rectangle altered while it is a
    /// key may not be found again.
    /// </summary>
    public readonly int HashCode() =>
        X.GetHashCode() ^ (Width.GetHashCode() << 2) ^ (Y.GetHashCode() >> 2) ^ (Height.GetHashCode() >> 1);

    /// <summary>Unlike the operator, counts two NaN as equal.</summary>
    public readonly bool Equals(Rect other) =>
        X.Equals(other.X) && Y.Equals(other.Y) && Width.Equals(other.Width) && Height.Equals(other.Height);

    public override readonly bool Equals(object? other) => other is Rect rect && Equals(rect);

    public readonly string ToText() => ToText(null);

    public readonly string ToText(string? format)
    {
        // A fixed culture writes decimals with a point, apart from the commas between the numbers.
        var culture = CultureInfo.InvariantCulture;
        format = Maths.NumberFormat(format, "F2");
        return $"({X.ToString(format, culture)}, {Y.ToString(format, culture)}, "
            + $"{Width.ToString(format, culture)}, {Height.ToString(format, culture)})";
    }

    public override readonly int GetHashCode() => HashCode();

    public override readonly string ToString() => ToText();

    public static bool operator ==(Rect left, Rect right) => Equal(left, right);

    public static bool operator !=(Rect left, Rect right) => !Equal(left, right);

    /// <summary>
    /// The start is inside and the far end is not, whichever way the extent runs: start 5 with
    /// extent -3 takes in 5 but not 2. A zero extent holds nothing.
    /// </summary>
    static bool IsWithin(float start, float extent, float value) =>
        extent >= 0 ? value >= start && value < start + extent : extent < 0 && value <= start && value > start + extent;

    static Rect Upright(Rect rect)
    {
        // Both new values are read before either is assigned: X 5 and Width -3 become X 2 and
        // Width 3. The caller's rectangle is untouched, as rect is a copy.
        if (rect.X > rect.MaxX)
            (rect.X, rect.Width) = (rect.MaxX, -rect.Width);
        if (rect.Y > rect.MaxY)
            (rect.Y, rect.Height) = (rect.MaxY, -rect.Height);
        return rect;
    }

    /// <summary>
    /// Equal ends would divide by zero, so they give 0. Ends may run backwards: from 4 to 2, the
    /// value 3 gives -1 / -2 = 0.5.
    /// </summary>
    static float Fraction(float from, float to, float value) => from == to ? 0 : Clamp01((value - from) / (to - from));

    static float Clamp01(float value) => value < 0 ? 0 : value > 1 ? 1 : value;
}
