/*
 * Makes a picture of each digit in three colourings, named by a letter for the kind and the digit,
 * from "g0" to "h9". All walks the kinds and hands each row of corner points to Draw, which turns
 * the points into a distance function and fills it twice. A row's index in Lines is the digit it
 * shows, so the order of the rows matters.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>The digits of numbers that fly up from fights: round strokes with a dark edge, in the colours of what was
/// given, taken and healed.</summary>
internal static class Digits
{
    const int Width = 28, Height = 42;
    const float Stroke = 5.5f, Edge = 2.6f;

    static readonly Vector4 Dark = new(0.2f, 0.08f, 0.1f, 1);

    /// <summary>Corners of the lines that one draws, x and y in turn.</summary>
    static readonly float[][] Lines =
    [
        [10, 8, 18, 8, 21, 13, 21, 29, 18, 34, 10, 34, 7, 29, 7, 13, 10, 8],
        [9, 13, 15, 8, 15, 34],
        [7, 13, 10, 8, 18, 8, 21, 13, 20, 18, 7, 34, 21, 34],
        [7, 9, 20, 9, 13, 18, 18, 20, 21, 25, 20, 31, 16, 34, 10, 34, 6, 30],
        [17, 34, 17, 8, 6, 26, 22, 26],
        [20, 8, 9, 8, 8, 19, 16, 18, 21, 23, 20, 31, 16, 34, 10, 34, 6, 31],
        [19, 8, 11, 11, 7, 20, 7, 29, 10, 34, 18, 34, 21, 29, 20, 22, 15, 19, 8, 22],
        [7, 8, 21, 8, 12, 34],
        [14, 20, 9, 17, 8, 12, 11, 8, 17, 8, 20, 12, 19, 17, 14, 20, 8, 25, 7, 30, 10, 34, 18, 34, 21, 30, 20, 25, 14, 20],
        [9, 34, 17, 31, 21, 22, 21, 13, 18, 8, 10, 8, 7, 13, 8, 20, 13, 23, 20, 20],
    ];

    public static IEnumerable<(string Name, Picture Picture)> All()
    {
        foreach (var (kind, low, high) in ((char, int, int)[])[('g', 0xFFA000, 0xFFE800), ('t', 0xFF1800, 0xFF7800),
            ('h', 0x20F000, 0xA0FF00)])
            for (var digit = 0; digit < Lines.Length; digit++)
                yield return ($"{kind}{digit}", Draw(Lines[digit], Palette.Rgb(low), Palette.Rgb(high)));
    }

    static Picture Draw(float[] line, Vector3 low, Vector3 high)
    {
        float Away(Vector2 point)
        {
            var nearest = float.MaxValue;
            // Steps by one point, so the end of a line is the start of the next: the six numbers
            // of the 1 give two lines, at i = 0 and 2. The smallest distance joins them into one
            // form.
            for (var i = 0; i + 3 < line.Length; i += 2)
                nearest = MathF.Min(nearest, Forms.Line(line[i], line[i + 1], line[i + 2], line[i + 3], Stroke)(point));
            return nearest;
        }

        // The dark form is 2.6 pixels larger on all sides and has to come first, or it would cover
        // the coloured strokes.
        return new Picture(Width, Height).Fill(((Func<Vector2, float>)Away).Grown(Edge), Dark)
            .Fill(Away, point => new Vector4(Vector3.Lerp(high, low, point.Y / Height), 1));
    }
}
