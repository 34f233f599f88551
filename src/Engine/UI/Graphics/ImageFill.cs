/*
 * Adds the visible part of a partly filled picture to a stream. Fill turns method and origin into
 * either one cut quad or a run of quarter sectors around a centre. Places are fractions of the
 * picture, from 0,0 at the lower left to 1,1, until AddPart and AddPoint turn them into positions
 * and texture coordinates together; so the picture is cut and not squeezed.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Cuts a picture down to a fraction, along an axis or around a point.</summary>
internal readonly struct ImageFill(Rect rect, Vector4 uv, Colour32 colour)
{
    /// <summary>Each is the next one clockwise: left, up, right, down.</summary>
    static readonly Vector2[] Directions = [new(-1, 0), new(0, 1), new(1, 0), new(0, -1)];

    /// <summary>
    /// Below a thousandth nothing is added. An origin outside 0 to 3 counts as 0, which keeps the
    /// direction lookups in range.
    /// </summary>
    public void Fill(VertexStream stream, FillMethod method, int origin, float amount, bool clockwise)
    {
        if (amount < 0.001f)
            return;
        origin = origin is >= 0 and <= 3 ? origin : 0;
        switch (method)
        {
            case FillMethod.Vertical:
                AddPart(stream, new Vector2(1, amount), origin == 1);
                break;
            case FillMethod.Radial90:
                // Origins 0 to 3 are the corners lower left, upper left, upper right and lower
                // right. The quarter starts at the next direction: from the lower left it runs
                // from up to right.
                var corner = new Vector2(origin >= 2 ? 1 : 0, origin is 1 or 2 ? 1 : 0);
                AddSectors(stream, corner, (origin + 1) % 4, 1, amount, clockwise);
                break;
            case FillMethod.Radial180:
                // The centre lies in the middle of a side, opposite to the direction halfway
                // through the fill. Origin 0 gives the bottom side and runs left, up, right.
                var middle = new Vector2(0.5f) - Directions[(origin + 1) % 4] * 0.5f;
                AddSectors(stream, middle, origin, 2, amount, clockwise);
                break;
            case FillMethod.Radial360:
                // Origins 0 to 3 start down, right, up and left.
                AddSectors(stream, new Vector2(0.5f), 3 - origin, 4, amount, clockwise);
                break;
            default:
                AddPart(stream, new Vector2(amount, 1), origin == 1);
                break;
        }
    }

    void AddPart(VertexStream stream, Vector2 size, bool isAtEnd)
    {
        // An amount of 0.3 at the end covers 0.7 to 1.
        var from = isAtEnd ? Vector2.One - size : Vector2.Zero;
        var to = from + size;
        stream.AddQuad(
            rect.MinCorner + from * rect.Size, rect.MinCorner + to * rect.Size, colour, UvAt(from), UvAt(to));
    }

    /// <summary>Fills quarter after quarter, each from one direction to the next.</summary>
    void AddSectors(VertexStream stream, Vector2 centre, int first, int count, float amount, bool clockwise)
    {
        for (var i = 0; i < count; i++)
        {
            // An amount of 0.6 over four quarters is 2.4: two full ones, one at 0.4, and then the
            // loop ends.
            var part = Math.Clamp(amount * count - i, 0, 1);
            if (part <= 0)
                return;
            // Counterclockwise starts at the far end and walks back. The sums can pass 3, so the
            // lookups wrap at 4.
            var from = clockwise ? first + i : first + count - i;
            var to = clockwise ? from + 1 : from - 1;
            AddSector(stream, centre, Reach(centre, Directions[from % 4]), Reach(centre, Directions[to % 4]), part);
        }
    }

    /// <summary>From the centre to the edge of the picture.</summary>
    static Vector2 Reach(Vector2 centre, Vector2 direction) => direction * new Vector2(
        direction.X > 0 ? 1 - centre.X : centre.X, direction.Y > 0 ? 1 - centre.Y : centre.Y);

    /// <summary>The angle runs evenly in a quarter that counts as a square, whatever its real sides.</summary>
    void AddSector(VertexStream stream, Vector2 centre, Vector2 from, Vector2 to, float part)
    {
        var (sine, cosine) = MathF.SinCos(part * MathF.PI / 2);
        var first = stream.VertexCount;
        AddPoint(stream, centre);
        AddPoint(stream, centre + from);
        // Up to 45 degrees the ray meets the side next to the start, and one triangle is enough. A
        // third of a quarter is 30 degrees and reaches 0.58 along it.
        if (sine <= cosine)
        {
            AddPoint(stream, centre + from + to * (sine / cosine));
            stream.AddTriangle(first, first + 1, first + 2);
            return;
        }

        // Past 45 degrees the corner comes in between, and the ray meets the other side: at 60
        // degrees, 0.58 of the way from its start to the corner. A full quarter ends at the second
        // direction itself.
        AddPoint(stream, centre + from + to);
        AddPoint(stream, centre + to + from * (cosine / sine));
        stream.AddTriangle(first, first + 1, first + 2);
        stream.AddTriangle(first + 2, first + 3, first);
    }

    void AddPoint(VertexStream stream, Vector2 place) =>
        stream.Add(new Vector3(rect.MinCorner + place * rect.Size, 0), colour, UvAt(place));

    Vector2 UvAt(Vector2 place) => new(float.Lerp(uv.X, uv.Z, place.X), float.Lerp(uv.Y, uv.W, place.Y));
}
