/*
 * Turns the outline of a piece into a grid of heights over its bounding box, read from the strip's
 * rows first up to end, left out. StripCutter has to call it before it clears the strip's runs.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Gives a piece its heights, a metre from each other.</summary>
internal readonly struct HeightSampler(Strip strip, int first, int end)
{
    const float Spacing = 1;

    /// <summary>Heights in hundredths pack well.</summary>
    const float Precision = 100;

    public NavigationPiece Piece(Vector2[] corners)
    {
        var (low, high) = (corners[0], corners[0]);
        foreach (var corner in corners)
            (low, high) = (Vector2.Min(low, corner), Vector2.Max(high, corner));
        var (columns, rows) = (Count(high.X - low.X), Count(high.Y - low.Y));
        var heights = new float[columns * rows];
        for (var i = 0; i < heights.Length; i++)
            heights[i] = At(low + (high - low)
                * new Vector2((float)(i % columns) / (columns - 1), (float)(i / columns) / (rows - 1)));
        return new NavigationPiece(corners, heights, columns);
    }

    /// <summary>
    /// A length of 2.5 gives 3 steps and so 4 samples, about 0.83 apart, with one on each edge.
    /// </summary>
    static int Count(float length) => (int)MathF.Ceiling(length / Spacing) + 1;

    /// <summary>Beside the strip it goes on as at its edge.</summary>
    float At(Vector2 point)
    {
        // Samples on the piece's last line would fall into row end, which is not its own; the
        // clamp takes them back to end - 1.
        var row = Math.Clamp((int)MathF.Floor(point.Y * CellRect.PerMetre) - strip.Top, first, end - 1);
        var run = strip.Runs[row];
        var column = Math.Clamp((int)MathF.Floor(point.X * CellRect.PerMetre) - run.Left, 0, run.Heights.Count - 1);
        return MathF.Round(run.Heights[column] * Precision) / Precision;
    }
}
