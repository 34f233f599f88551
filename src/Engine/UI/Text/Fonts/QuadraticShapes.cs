/*
 * Turns glyphs of a TrueType font into moves, lines and quadratic curves in the font's own units.
 * Shape empties the shared list and calls Add, which goes by the sign of the contour count:
 * AddContours reads the points and walks them with AddContour and Reach, while AddOthers calls Add
 * again for each part and then moves what was added. The lists are reused by every call, so one
 * instance serves one caller at a time. Tables read as 0 beyond their end, which also ends the
 * loops over damaged data.
 */
using System.Runtime.InteropServices;
using static StbTrueTypeSharp.StbTrueType;

namespace Kelmo.Engine;

/// <summary>Outlines of lines and simple curves, as TrueType fonts have them. Glyphs may be made of others.</summary>
internal sealed class QuadraticShapes(FontFile font) : IGlyphShapes
{
    /// <summary>More than any real glyph has; a damaged font may name itself within itself.</summary>
    const int MostDepth = 8, MostParts = 256;

    readonly FontTable glyphs = font["glyf"u8];
    readonly FontTable places = font["loca"u8];
    readonly int glyphCount = font["maxp"u8].Word(4);
    readonly bool hasLongPlaces = font["head"u8].Word(50) != 0;
    readonly List<stbtt_vertex> shape = [];
    readonly List<Point> points = [];
    /// <summary>
    /// Counts glyphs added during one Shape call over all depths, as depth alone would not stop a
    /// glyph that names many others at each level.
    /// </summary>
    int parts;

    readonly record struct Point(int X, int Y, bool IsOn);

    public Span<stbtt_vertex> Shape(int glyph)
    {
        shape.Clear();
        parts = 0;
        Add(glyph, 0);
        return CollectionsMarshal.AsSpan(shape);
    }

    /// <summary>
    /// Short places are stored halved: a word of 150 means byte 300.
    /// </summary>
    long PlaceOf(int glyph) => hasLongPlaces ? places.Long(4L * glyph) : places.Word(2L * glyph) * 2L;

    void Add(int glyph, int depth)
    {
        if ((uint)glyph >= (uint)glyphCount || depth > MostDepth || ++parts > MostParts)
            return;
        // A glyph ends where the next one starts. With equal places the part is empty, its contour
        // count reads as 0 and nothing is added.
        var data = glyphs.Part(PlaceOf(glyph), PlaceOf(glyph + 1));
        var contours = data.Signed(0);
        if (contours < 0)
            AddOthers(data, depth);
        else if (contours > 0)
            AddContours(data, contours);
    }

    void AddContours(FontTable data, int contours)
    {
        const int ends = 10;
        // Each contour gives the index of its last point, so the last contour's index plus one is
        // the number of points.
        var count = data.Word(ends + 2 * (contours - 1)) + 1;
        // A point that differs from the one before it takes a byte at least.
        if (count > data.Length)
            return;
        ReadPoints(data, ends + 2 * contours, count);
        var all = CollectionsMarshal.AsSpan(points);
        for (int i = 0, start = 0; i < contours; i++)
        {
            // Ends of 3 and 7 give the points 0 to 3 and 4 to 7. A contour whose end does not lie
            // beyond the earlier ones is left out.
            var end = Math.Min(data.Word(ends + 2 * i) + 1, all.Length);
            if (end > start)
                AddContour(all[start..end]);
            start = Math.Max(start, end);
        }
    }

    /// <summary>All flags, then all steps to the right, then all steps upwards.</summary>
    void ReadPoints(FontTable data, int at, int wanted)
    {
        const int isOn = 1, isShortX = 2, isShortY = 4, repeats = 8, sameX = 16, sameY = 32;
        Span<byte> flags = new byte[wanted];
        // Skips the glyph's instructions, whose length in bytes stands before them. From here on
        // next runs through flags and both sets of steps, so these must be read in this order.
        long next = at + 2 + data.Word(at);
        for (var i = 0; i < wanted; i++)
        {
            flags[i] = (byte)data.Byte(next++);
            if ((flags[i] & repeats) == 0)
                continue;
            // A flag at 2 with 3 repeats also fills 3 to 5, and the loop goes on at 6. The limit
            // keeps the fill within the flags.
            var times = Math.Min(data.Byte(next++), wanted - 1 - i);
            flags.Slice(i + 1, times).Fill(flags[i]);
            i += times;
        }

        points.Clear();
        var place = 0;
        foreach (var flag in flags)
        {
            place += Step(flag & isShortX, flag & sameX);
            points.Add(new Point((short)place, 0, (flag & isOn) != 0));
        }

        place = 0;
        for (var i = 0; i < wanted; i++)
        {
            place += Step(flags[i] & isShortY, flags[i] & sameY);
            points[i] = points[i] with { Y = (short)place };
        }

        // A short step has its sign in the other flag, which else says that there is no step.
        int Step(int isShort, int same)
        {
            if (isShort != 0)
                return same != 0 ? data.Byte(next++) : -data.Byte(next++);
            if (same != 0)
                return 0;
            next += 2;
            return data.Signed(next - 2);
        }
    }

    /// <summary>Between two control points lies one that the file leaves out.</summary>
    void AddContour(ReadOnlySpan<Point> contour)
    {
        // The remainder lets a contour of one point serve as its own second.
        var (first, second) = (contour[0], contour[1 % contour.Length]);
        // The outline has to start on the curve. If the second point is the start, the loop skips
        // it; in both cases where the first is a control point, it is reached last, just before
        // closing.
        var start = first.IsOn ? first : second.IsOn ? second : Between(first, second);
        shape.Add(new stbtt_vertex { type = STBTT_vmove, x = (short)start.X, y = (short)start.Y });
        Point? control = null;
        for (var i = first.IsOn || !second.IsOn ? 1 : 2; i < contour.Length; i++)
            Reach(contour[i], ref control);
        if (!first.IsOn)
            Reach(first, ref control);
        Reach(start with { IsOn = true }, ref control);
    }

    /// <summary>
    /// Holds a control point back until the end of its curve is known. With (0, 0) held, a further
    /// control point at (10, 20) ends the curve at (5, 10) and is held in turn.
    /// </summary>
    void Reach(Point point, ref Point? control)
    {
        if (control is { } bend)
        {
            var end = point.IsOn ? point : Between(bend, point);
            shape.Add(new stbtt_vertex
            {
                type = STBTT_vcurve,
                x = (short)end.X,
                y = (short)end.Y,
                cx = (short)bend.X,
                cy = (short)bend.Y,
            });
        }
        else if (point.IsOn)
        {
            shape.Add(new stbtt_vertex { type = STBTT_vline, x = (short)point.X, y = (short)point.Y });
        }

        control = point.IsOn ? null : point;
    }

    /// <summary>
    /// The shift rounds down, also below zero: -3 and 0 give -2.
    /// </summary>
    static Point Between(Point a, Point b) => new(a.X + b.X >> 1, a.Y + b.Y >> 1, true);

    void AddOthers(FontTable data, int depth)
    {
        const int hasWords = 1, isMove = 2, hasScale = 8, hasMore = 32, hasTwoScales = 64, hasMatrix = 128;
        long at = 10;
        int flags;
        do
        {
            // Beyond the end of the data the flags read as 0, so hasMore is unset and the loop
            // ends.
            flags = data.Word(at);
            var glyph = data.Word(at + 2);
            at += 4;
            float x = 0, y = 0;
            if ((flags & isMove) != 0)
                (x, y) = (flags & hasWords) != 0 ? (data.Signed(at), data.Signed(at + 2))
                    : ((sbyte)data.Byte(at), (sbyte)data.Byte(at + 1));
            // The two numbers are stepped over even when they are no move, or the scale would be
            // read from the wrong place.
            at += (flags & hasWords) != 0 ? 4 : 2;
            var (xx, xy, yx, yy) = (1f, 0f, 0f, 1f);
            if ((flags & hasScale) != 0)
            {
                // Fractions are in 1/16384, so 8192 halves the part.
                xx = yy = data.Fraction(at);
                at += 2;
            }
            else if ((flags & hasTwoScales) != 0)
            {
                (xx, yy) = (data.Fraction(at), data.Fraction(at + 2));
                at += 4;
            }
            else if ((flags & hasMatrix) != 0)
            {
                (xx, xy, yx, yy) = (data.Fraction(at), data.Fraction(at + 2), data.Fraction(at + 4), data.Fraction(at + 6));
                at += 8;
            }

            // Only vertices from here on belong to this part. Parts within it have been placed by
            // the inner call already, so transforms apply from the inside out.
            var start = shape.Count;
            Add(glyph, depth + 1);
            // The span is taken after Add, as a growing list may move to another array.
            foreach (ref var vertex in CollectionsMarshal.AsSpan(shape)[start..])
            {
                (vertex.x, vertex.y) = Placed(vertex.x, vertex.y);
                (vertex.cx, vertex.cy) = Placed(vertex.cx, vertex.cy);
            }

            (short X, short Y) Placed(short px, short py) =>
                ((short)(xx * px + yx * py + x), (short)(xy * px + yy * py + y));
        }
        while ((flags & hasMore) != 0 && parts <= MostParts);
    }
}
