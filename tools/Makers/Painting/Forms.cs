/*
 * Builds forms as functions from a point to its distance from the edge, which can be wrapped in
 * one another before a picture is filled with them.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Distances to simple forms, in pixels, negative inside.</summary>
internal static class Forms
{
    public static Func<Vector2,
        float> Circle(float x, float y, float radius) => point => Vector2.Distance(point, new(x, y)) - radius;

    /// <summary>A rectangle with round corners, from its edges.</summary>
    public static Func<Vector2, float> Panel(float left, float top, float right, float bottom, float corner) => point =>
    {
        var middle = new Vector2(left + right, top + bottom) / 2;
        // Panel(0, 0, 10, 10, 2) at (12, 5) gives away = (4, -3), whose positive part is 4 long;
        // less the corner, that is 2 pixels outside.
        var away = Vector2.Abs(point - middle) - new Vector2(right - left, bottom - top) / 2 + new Vector2(corner);
        return Vector2.Max(away, Vector2.Zero).Length() + MathF.Min(MathF.Max(away.X, away.Y), 0) - corner;
    };

    public static Func<Vector2, float> Line(float x1, float y1, float x2, float y2, float width) => point =>
    {
        var (from, along) = (new Vector2(x1, y1), new Vector2(x2 - x1, y2 - y1));
        // Held between 0 and 1, the nearest point stays on the line, which makes its ends round.
        var fraction = float.Clamp(Vector2.Dot(point - from, along) / along.LengthSquared(), 0, 1);
        return Vector2.Distance(point, from + along * fraction) - width / 2;
    };

    /// <summary>
    /// A point is inside only if it is inside the form and outside the hole.
    /// </summary>
    public static Func<Vector2,
        float> Without(this Func<Vector2, float> form, Func<Vector2, float> hole) => point =>
        MathF.Max(form(point), -hole(point));

    public static Func<Vector2, float> Grown(this Func<Vector2, float> form, float by) => point => form(point) - by;
}
