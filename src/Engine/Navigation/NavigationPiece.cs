using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A convex part of the ground, seen from above. A <see cref="Vector2"/> holds x and z; corners go the way of a clock
/// when x points right and z down.
/// </summary>
public sealed class NavigationPiece
{
    readonly PlanRect bounds;
    readonly float[] heights;
    readonly int columns;
    readonly int rows;

    /// <param name="heights">Evenly spread over the bounds of the corners, row after row.</param>
    public NavigationPiece(Vector2[] corners, float[] heights, int columns)
    {
        Corners = corners;
        this.heights = heights;
        this.columns = columns;
        if (corners.Length < 3 || columns < 1 || heights.Length == 0 || heights.Length % columns != 0
            || !Array.TrueForAll(heights, float.IsFinite)
            || !Array.TrueForAll(corners, static corner => float.IsFinite(corner.X + corner.Y)))
            throw new ArgumentException("a piece needs three corners and heights, all of them numbers");
        rows = heights.Length / columns;
        var (low, high) = (corners[0], corners[0]);
        foreach (var corner in corners)
            (low, high) = (Vector2.Min(low, corner), Vector2.Max(high, corner));
        bounds = new PlanRect(low.X, low.Y, high.X, high.Y);
        if (!(high.Y > low.Y))
            throw new ArgumentException("a piece needs room");
    }

    public Vector2[] Corners { get; }

    internal ref readonly PlanRect Bounds => ref bounds;

    internal ReadOnlySpan<float> Heights => heights;

    internal int Columns => columns;

    internal float HeightAt(Vector2 point)
    {
        var x = Place(point.X, bounds.Left, bounds.Right, columns);
        var z = Place(point.Y, bounds.Top, bounds.Bottom, rows);
        var (column, row) = ((int)x, (int)z);
        var (right, below) = (Math.Min(column + 1, columns - 1), Math.Min(row + 1, rows - 1));
        return float.Lerp(
            float.Lerp(heights[row * columns + column], heights[row * columns + right], x - column),
            float.Lerp(heights[below * columns + column], heights[below * columns + right], x - column), z - row);
    }

    static float Place(float value, float low, float high, int count) =>
        high > low ? Math.Clamp((value - low) / (high - low), 0, 1) * (count - 1) : 0;
}
