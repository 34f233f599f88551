/*
 * Builds the vertices of an image and maps points on it back to pixels of the sprite. UpdateMesh
 * clears the stream and calls FillMesh, which picks a builder by kind; with no sprite to show, the
 * base class adds its quad. DrawnRect and BorderWithin serve the builders as well as PixelAt, on
 * which the hit test in IsLocationValid rests, so a change to either moves picture and hits
 * together. Nothing is kept between calls: results come from the current fields, sprite and
 * rectangle.
 */
using System.Numerics;

namespace Kelmo.Engine;

// The meshes of the four kinds.
public partial class Image
{
    /// <summary>More tiles than this become larger instead.</summary>
    const int MostTiles = 16_000;

    protected internal override void FillMesh(VertexStream stream)
    {
        if (Shown is not { } shown)
        {
            base.FillMesh(stream);
            return;
        }

        var rect = DrawnRect(shown);
        Colour32 colour = Colour;
        // The conditions on the cases send settings with nothing special to draw to the plain quad
        // at the end: sliced without a border, filled at 1, or a sprite mesh without an outline.
        switch (kind)
        {
            case ImageKind.Sliced when HasBorder:
                FillSliced(stream, shown, rect, colour);
                break;
            case ImageKind.Tiled:
                FillTiled(stream, shown, rect, colour);
                break;
            case ImageKind.Filled when fillAmount < 1:
                new ImageFill(rect, shown.OuterUv, colour)
                    .Fill(stream, fillMethod, fillOrigin, fillAmount, fillClockwise);
                break;
            case ImageKind.Simple when useSpriteMesh && shown.Outline.Length > 0:
                FillOutline(stream, shown, rect, colour);
                break;
            default:
                var uv = shown.OuterUv;
                stream.AddQuad(
                    rect.MinCorner, rect.MaxCorner, colour, new Vector2(uv.X, uv.Y), new Vector2(uv.Z, uv.W));
                break;
        }
    }

    /// <summary>
    /// The outline lists corners, three to a triangle, as fractions of the rectangle. The same
    /// fraction places the vertex and its texture coordinate. One or two corners left over at the
    /// end are ignored.
    /// </summary>
    static void FillOutline(VertexStream stream, Sprite shown, Rect rect, Colour32 colour)
    {
        var uv = shown.OuterUv;
        var (uvMin, uvSize) = (new Vector2(uv.X, uv.Y), new Vector2(uv.Z - uv.X, uv.W - uv.Y));
        for (var i = 0; i + 2 < shown.Outline.Length; i += 3)
        {
            var first = stream.VertexCount;
            for (var corner = 0; corner < 3; corner++)
            {
                var place = shown.Outline[i + corner];
                stream.Add(new Vector3(rect.MinCorner + place * rect.Size, 0), colour, uvMin + place * uvSize);
            }

            stream.AddTriangle(first, first + 1, first + 2);
        }
    }

    /// <summary>The rectangle, or the part of it that has the sprite's proportions.</summary>
    Rect DrawnRect(Sprite shown)
    {
        var rect = PixelAdjustedRect();
        var size = shown.Rect.Size;
        // Sliced and tiled images take the whole rectangle. The size checks keep zero heights out
        // of the divisions below.
        if (!preserveAspect || kind is ImageKind.Sliced or ImageKind.Tiled
            || !(size is { X: > 0, Y: > 0 } && rect.Height > 0))
            return rect;
        var ratio = size.X / size.Y;
        // A sprite of 200 by 100 in a rectangle of 100 by 100 has ratio 2 against 1, so the width
        // is kept and the height becomes 50. A pivot of 0.5 then moves it up by half of the 50
        // left over.
        var fitted = ratio > rect.Width / rect.Height
            ? new Vector2(rect.Width, rect.Width / ratio)
            : new Vector2(rect.Height * ratio, rect.Height);
        return new Rect(rect.MinCorner + (rect.Size - fitted) * UiRect.Pivot, fitted);
    }

    /// <summary>Edges in units; where the rectangle is too small for them they shrink together.</summary>
    Vector4 BorderWithin(Sprite shown, Rect rect)
    {
        var border = shown.Border / PixelsPerUnit;
        var (width, height) = (border.X + border.Z, border.Y + border.W);
        // Borders of 30 and 10 in a width of 20 become 15 and 5: they keep their proportion and
        // leave the middle column without width.
        if (width > rect.Width && width > 0)
            (border.X, border.Z) = (border.X * rect.Width / width, border.Z * rect.Width / width);
        if (height > rect.Height && height > 0)
            (border.Y, border.W) = (border.Y * rect.Height / height, border.W * rect.Height / height);
        return border;
    }

    void FillSliced(VertexStream stream, Sprite shown, Rect rect, Colour32 colour)
    {
        // Fields without area are skipped, so borders that have shrunk to fill the rectangle add
        // no empty quads for the middle.
        var grid = new ImageGrid(rect, BorderWithin(shown, rect), shown);
        for (var column = 0; column < 3; column++)
            for (var row = 0; row < 3; row++)
                if ((fillCentre || column != 1 || row != 1) && grid.HasArea(column, row))
                    stream.AddQuad(
                        grid.Corner(column, row), grid.Corner(column + 1, row + 1), colour,
                        grid.Uv(column, row), grid.Uv(column + 1, row + 1));
    }

    /// <summary>Edges repeat along their length, the middle both ways, corners stand once.</summary>
    void FillTiled(VertexStream stream, Sprite shown, Rect rect, Colour32 colour)
    {
        var border = BorderWithin(shown, rect);
        var grid = new ImageGrid(rect, border, shown);
        var room = grid.Corner(2, 2) - grid.Corner(1, 1);
        // The middle of the sprite in pixels, without its borders. An axis on which nothing is
        // left takes the whole room as one tile.
        var inside = shown.Rect.Size - new Vector2(shown.Border.X + shown.Border.Z, shown.Border.Y + shown.Border.W);
        var tile = new Vector2(
            inside.X > 0 ? inside.X / PixelsPerUnit : room.X, inside.Y > 0 ? inside.Y / PixelsPerUnit : room.Y);
        var count = room.X / tile.X * (room.Y / tile.Y);
        // Both sides grow by the root, as the count falls with their product. With 64,000 tiles
        // the factor is 2 * 1.01, which leaves about 15,700; the extra hundredth keeps the result
        // below the limit.
        if (count > MostTiles)
            tile *= MathF.Sqrt(count / MostTiles) * 1.01f;

        for (var column = 0; column < 3; column++)
        {
            for (var row = 0; row < 3; row++)
            {
                if (!grid.HasArea(column, row) || !fillCentre && column == 1 && row == 1)
                    continue;
                var (from, to) = (grid.Corner(column, row), grid.Corner(column + 1, row + 1));
                // A corner field is its own tile and so stands once; an edge repeats along the
                // axis on which it lies in the middle.
                var piece = new Vector2(column == 1 ? tile.X : to.X - from.X, row == 1 ? tile.Y : to.Y - from.Y);
                AddTiles(
                    stream, new Rect(from, to - from), piece, colour,
                    grid.Uv(column, row), grid.Uv(column + 1, row + 1));
            }
        }
    }

    /// <summary>Covers an area from its lower left; the last tiles are cut.</summary>
    static void AddTiles(VertexStream stream, Rect area, Vector2 tile, Colour32 colour, Vector2 uvMin, Vector2 uvMax)
    {
        // A tile without size would never move the loops forward.
        if (!(area is { Width: > 0, Height: > 0 } && tile is { X: > 0, Y: > 0 }))
            return;
        // The small margin keeps rounding in the repeated sums from adding a sliver of a tile at
        // the far edge.
        for (var y = area.Y; y < area.MaxY - 0.001f; y += tile.Y)
        {
            for (var x = area.X; x < area.MaxX - 0.001f; x += tile.X)
            {
                var corner = new Vector2(x, y);
                var end = Vector2.Min(corner + tile, area.MaxCorner);
                // Texture coordinates are cut by the same share as the tile. In a width of 25 with
                // tiles of 10, the third quad is 5 wide and shows half of the texture range.
                stream.AddQuad(corner, end, colour, uvMin, uvMin + (uvMax - uvMin) * (end - corner) / tile);
            }
        }
    }

    /// <summary>The sprite's pixel at a distance from the lower left of the drawn rectangle.</summary>
    Vector2 PixelAt(Sprite shown, Vector2 point)
    {
        var rect = DrawnRect(shown);
        if (kind is not (ImageKind.Sliced or ImageKind.Tiled))
            return point / rect.Size * shown.Rect.Size;
        var border = BorderWithin(shown, rect);
        return new Vector2(
            Along(point.X, rect.Width, border.X, border.Z, shown.Rect.Width, shown.Border.X, shown.Border.Z),
            Along(point.Y, rect.Height, border.Y, border.W, shown.Rect.Height, shown.Border.Y, shown.Border.W));
    }

    /// <summary>
    /// Maps one axis from units to pixels, with the borders given in both. Take 100 pixels with
    /// borders of 20, drawn 200 long at one pixel per unit: point 10 gives pixel 10 and point 190
    /// gives 90. Point 100 gives 20 + 80 / 160 * 60 = 50 when sliced, and 20 + 80 % 60 = 40 when
    /// tiled.
    /// </summary>
    float Along(
        float point, float length, float before, float after, float pixels, float pixelsBefore, float pixelsAfter)
    {
        if (point < before)
            return point / before * pixelsBefore;
        if (point > length - after)
            return pixels - (length - point) / after * pixelsAfter;
        // At least 1 is used as the divisor for tiles, because the borders may take up the whole
        // sprite.
        var inside = pixels - pixelsBefore - pixelsAfter;
        return pixelsBefore + (kind == ImageKind.Tiled
            ? (point - before) * PixelsPerUnit % Math.Max(inside, 1)
            : (point - before) / (length - before - after) * inside);
    }
}
