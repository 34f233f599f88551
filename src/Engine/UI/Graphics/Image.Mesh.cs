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
        switch (kind)
        {
            case ImageKind.Sliced when HasBorder:
                FillSliced(stream, shown, rect, colour);
                break;
            case ImageKind.Tiled:
                FillTiled(stream, shown, rect, colour);
                break;
            case ImageKind.Filled when fillAmount < 1:
                new ImageFill(rect, shown.OuterUv, colour).Fill(stream, fillMethod, fillOrigin, fillAmount, fillClockwise);
                break;
            case ImageKind.Simple when useSpriteMesh && shown.Outline.Length > 0:
                FillOutline(stream, shown, rect, colour);
                break;
            default:
                var uv = shown.OuterUv;
                stream.AddQuad(rect.MinCorner, rect.MaxCorner, colour, new Vector2(uv.X, uv.Y), new Vector2(uv.Z, uv.W));
                break;
        }
    }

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
        if (!preserveAspect || kind is ImageKind.Sliced or ImageKind.Tiled || !(size is { X: > 0, Y: > 0 } && rect.Height > 0))
            return rect;
        var ratio = size.X / size.Y;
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
        if (width > rect.Width && width > 0)
            (border.X, border.Z) = (border.X * rect.Width / width, border.Z * rect.Width / width);
        if (height > rect.Height && height > 0)
            (border.Y, border.W) = (border.Y * rect.Height / height, border.W * rect.Height / height);
        return border;
    }

    void FillSliced(VertexStream stream, Sprite shown, Rect rect, Colour32 colour)
    {
        var border = BorderWithin(shown, rect);
        var (outer, inner) = (shown.OuterUv, shown.InnerUv);
        ReadOnlySpan<float> x = [rect.X, rect.X + border.X, rect.MaxX - border.Z, rect.MaxX];
        ReadOnlySpan<float> y = [rect.Y, rect.Y + border.Y, rect.MaxY - border.W, rect.MaxY];
        ReadOnlySpan<float> u = [outer.X, inner.X, inner.Z, outer.Z];
        ReadOnlySpan<float> v = [outer.Y, inner.Y, inner.W, outer.W];
        for (var column = 0; column < 3; column++)
            for (var row = 0; row < 3; row++)
                if ((fillCentre || column != 1 || row != 1) && x[column + 1] > x[column] && y[row + 1] > y[row])
                    stream.AddQuad(
                        new Vector2(x[column], y[row]), new Vector2(x[column + 1], y[row + 1]), colour,
                        new Vector2(u[column], v[row]), new Vector2(u[column + 1], v[row + 1]));
    }

    void FillTiled(VertexStream stream, Sprite shown, Rect rect, Colour32 colour)
    {
        var border = BorderWithin(shown, rect);
        var (outer, inner) = (shown.OuterUv, shown.InnerUv);
        var tile = (shown.Rect.Size - new Vector2(shown.Border.X + shown.Border.Z, shown.Border.Y + shown.Border.W)) / PixelsPerUnit;
        var area = Rect.MinMax(rect.X + border.X, rect.Y + border.Y, rect.MaxX - border.Z, rect.MaxY - border.W);
        if (tile.X <= 0)
            tile.X = area.Width;
        if (tile.Y <= 0)
            tile.Y = area.Height;
        if (!(area is { Width: > 0, Height: > 0 }))
            return;
        var count = area.Size / tile;
        if (count.X * count.Y > MostTiles)
            tile *= MathF.Sqrt(count.X * count.Y / MostTiles) * 1.01f;

        var min = new Vector2(inner.X, inner.Y);
        var max = new Vector2(inner.Z, inner.W);
        if (fillCentre)
            AddTiles(stream, area, tile, colour, min, max);
        if (shown.Border == Vector4.Zero)
            return;
        AddTiles(stream, Rect.MinMax(rect.X, area.Y, area.X, area.MaxY), new Vector2(border.X, tile.Y), colour, new Vector2(outer.X, inner.Y), new Vector2(inner.X, inner.W));
        AddTiles(stream, Rect.MinMax(area.MaxX, area.Y, rect.MaxX, area.MaxY), new Vector2(border.Z, tile.Y), colour, new Vector2(inner.Z, inner.Y), new Vector2(outer.Z, inner.W));
        AddTiles(stream, Rect.MinMax(area.X, rect.Y, area.MaxX, area.Y), new Vector2(tile.X, border.Y), colour, new Vector2(inner.X, outer.Y), new Vector2(inner.Z, inner.Y));
        AddTiles(stream, Rect.MinMax(area.X, area.MaxY, area.MaxX, rect.MaxY), new Vector2(tile.X, border.W), colour, new Vector2(inner.X, inner.W), new Vector2(inner.Z, outer.W));
        AddTiles(stream, Rect.MinMax(rect.X, rect.Y, area.X, area.Y), new Vector2(border.X, border.Y), colour, new Vector2(outer.X, outer.Y), min);
        AddTiles(stream, Rect.MinMax(area.MaxX, rect.Y, rect.MaxX, area.Y), new Vector2(border.Z, border.Y), colour, new Vector2(inner.Z, outer.Y), new Vector2(outer.Z, inner.Y));
        AddTiles(stream, Rect.MinMax(rect.X, area.MaxY, area.X, rect.MaxY), new Vector2(border.X, border.W), colour, new Vector2(outer.X, inner.W), new Vector2(inner.X, outer.W));
        AddTiles(stream, Rect.MinMax(area.MaxX, area.MaxY, rect.MaxX, rect.MaxY), new Vector2(border.Z, border.W), colour, max, new Vector2(outer.Z, outer.W));
    }

    /// <summary>Covers an area from its lower left; the last tiles are cut.</summary>
    static void AddTiles(VertexStream stream, Rect area, Vector2 tile, Colour32 colour, Vector2 uvMin, Vector2 uvMax)
    {
        if (!(area is { Width: > 0, Height: > 0 } && tile is { X: > 0, Y: > 0 }))
            return;
        for (var y = area.Y; y < area.MaxY - 0.001f; y += tile.Y)
        {
            for (var x = area.X; x < area.MaxX - 0.001f; x += tile.X)
            {
                var corner = new Vector2(x, y);
                var end = Vector2.Min(corner + tile, area.MaxCorner);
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

    float Along(float point, float length, float before, float after, float pixels, float pixelsBefore, float pixelsAfter)
    {
        if (point < before)
            return point / before * pixelsBefore;
        if (point > length - after)
            return pixels - (length - point) / after * pixelsAfter;
        var inside = pixels - pixelsBefore - pixelsAfter;
        return pixelsBefore + (kind == ImageKind.Tiled
            ? (point - before) * PixelsPerUnit % Math.Max(inside, 1)
            : (point - before) / (length - before - after) * inside);
    }
}
