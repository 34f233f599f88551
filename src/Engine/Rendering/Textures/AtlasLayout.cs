using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Places rectangles on a square in rows, the tallest first.</summary>
internal static class AtlasLayout
{
    /// <summary>The places in the order of the sizes; none when they do not fit.</summary>
    public static Rect[]? Place(ReadOnlySpan<Vector2> sizes, int padding, int side)
    {
        var places = new Rect[sizes.Length];
        var order = new int[sizes.Length];
        var heights = new float[sizes.Length];
        for (var i = 0; i < sizes.Length; i++)
            (order[i], heights[i]) = (i, -sizes[i].Y);
        Array.Sort(heights, order);

        float x = 0, y = 0, rowHeight = 0;
        foreach (var index in order)
        {
            var size = sizes[index];
            if (x + size.X > side)
                (x, y, rowHeight) = (0, y + rowHeight + padding, 0);
            if (!(size.X >= 0 && size.Y >= 0 && size.X <= side && y + size.Y <= side))
                return null;
            places[index] = new Rect(x, y, size.X, size.Y);
            x += size.X + padding;
            rowHeight = Math.Max(rowHeight, size.Y);
        }

        return places;
    }
}
