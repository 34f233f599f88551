using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Packs glyphs in rows of like height into one picture of coverage, which grows upwards. Row 0 is the lowest.
/// </summary>
internal sealed class GlyphAtlas
{
    public const int Width = 1024, MostHeight = 4096;
    const int FirstHeight = 256, Gap = 1;

    readonly List<Shelf> shelves = [];
    int usedHeight;

    public byte[] Pixels { get; private set; } = new byte[Width * FirstHeight];

    public int Height { get; private set; } = FirstHeight;

    /// <summary>As a part of the whole.</summary>
    public Vector2 PixelSize { get; private set; } = new(1f / Width, 1f / FirstHeight);

    /// <summary>Rows changed since they were last taken over; from is above to when there are none.</summary>
    public (int From, int To) Changed { get; private set; } = (0, FirstHeight);

    public void TakeChanges() => Changed = (Height, 0);

    /// <summary>False when there is no room left, even after growing.</summary>
    public bool TryAdd(in GlyphBitmap bitmap, out int x, out int y)
    {
        (x, y) = (0, 0);
        var width = bitmap.Width + Gap;
        var height = bitmap.Height + Gap;
        if (width > Width)
            return false;
        var shelf = FindShelf(width, height);
        if (shelf == null)
            return false;
        (x, y) = (shelf.UsedWidth, shelf.Bottom);
        shelf.UsedWidth += width;
        for (var row = 0; row < bitmap.Height; row++)
            bitmap.Pixels.AsSpan(row * bitmap.Width, bitmap.Width)
                .CopyTo(Pixels.AsSpan((y + bitmap.Height - 1 - row) * Width + x));
        Changed = (Math.Min(Changed.From, y), Math.Max(Changed.To, y + bitmap.Height));
        return true;
    }

    public void Clear()
    {
        shelves.Clear();
        usedHeight = 0;
        Array.Clear(Pixels);
        Changed = (0, Height);
    }

    Shelf? FindShelf(int width, int height)
    {
        foreach (var shelf in shelves)
            if (shelf.Height >= height && shelf.Height <= height + height / 4 + 1 && shelf.UsedWidth + width <= Width)
                return shelf;
        while (usedHeight + height > Height)
            if (!Grow())
                return null;
        var added = new Shelf(usedHeight, height);
        usedHeight += height;
        shelves.Add(added);
        return added;
    }

    bool Grow()
    {
        if (Height >= MostHeight)
            return false;
        Height *= 2;
        PixelSize = new Vector2(1f / Width, 1f / Height);
        var pixels = new byte[Width * Height];
        Pixels.CopyTo(pixels, 0);
        Pixels = pixels;
        Changed = (0, Height);
        return true;
    }

    sealed class Shelf(int bottom, int height)
    {
        public int Bottom => bottom;
        public int Height => height;
        public int UsedWidth { get; set; }
    }
}
