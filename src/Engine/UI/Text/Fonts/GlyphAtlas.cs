using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Packs glyphs in rows of like height into one picture of coverage, which grows upwards and then to the right. Row 0 is the
/// lowest.
/// </summary>
internal sealed class GlyphAtlas
{
    /// <summary>The picture at first: there is always room for one glyph.</summary>
    public const int FirstSide = 1024;

    /// <summary>Twice what a screen of 3840 x 2160 pixels shows, when it is full of characters that are all different.</summary>
    const int MostSide = 4096;

    const int Gap = 1;

    readonly List<Shelf> shelves = [];
    int usedHeight;

    /// <summary>Written on; another one after growing.</summary>
    public Picture Picture { get; private set; } = new(FirstSide, FirstSide, TextureFormat.Alpha8);

    /// <summary>As a part of the whole.</summary>
    public Vector2 PixelSize => new(1f / Width, 1f / Height);

    /// <summary>Rows changed since they were last taken over; from is above to when there are none.</summary>
    public (int From, int To) Changed { get; private set; } = (0, FirstSide);

    int Width => Picture.Width;

    int Height => Picture.Height;

    public void TakeChanges() => Changed = (Height, 0);

    /// <summary>False when there is no room left, even after growing.</summary>
    public bool TryAdd(in GlyphBitmap bitmap, out int x, out int y)
    {
        (x, y) = (0, 0);
        var width = bitmap.Width + Gap;
        var height = bitmap.Height + Gap;
        var shelf = FindShelf(width, height);
        if (shelf == null)
            return false;
        (x, y) = (shelf.UsedWidth, shelf.Bottom);
        shelf.UsedWidth += width;
        for (var row = 0; row < bitmap.Height; row++)
            bitmap.Pixels.AsSpan(row * bitmap.Width, bitmap.Width)
                .CopyTo(Picture.Bytes.AsSpan((y + bitmap.Height - 1 - row) * Width + x));
        Changed = (Math.Min(Changed.From, y), Math.Max(Changed.To, y + bitmap.Height));
        return true;
    }

    public void Clear()
    {
        shelves.Clear();
        usedHeight = 0;
        Array.Clear(Picture.Bytes);
        Changed = (0, Height);
    }

    Shelf? FindShelf(int width, int height)
    {
        do
        {
            foreach (var shelf in shelves)
                if (shelf.Height >= height && shelf.Height <= height + height / 4 + 1 && shelf.UsedWidth + width <= Width)
                    return shelf;
            if (usedHeight + height > Height)
                continue;
            var added = new Shelf(usedHeight, height);
            usedHeight += height;
            shelves.Add(added);
            return added;
        }
        while (Grow());
        return null;
    }

    bool Grow()
    {
        var most = Math.Min(MostSide, GraphicsDevice.LargestTexture);
        var (width, height) = Height < most ? (Width, Height * 2) : (Width * 2, Height);
        if (width > most || !ObjectMemory.HasRoom((long)width * height))
            return false;
        var larger = new Picture(width, height, TextureFormat.Alpha8);
        for (var row = 0; row < Height; row++)
            Picture.Bytes.AsSpan(row * Width, Width).CopyTo(larger.Bytes.AsSpan(row * width));
        Picture = larger;
        Changed = (0, height);
        return true;
    }

    sealed class Shelf(int bottom, int height)
    {
        public int Bottom => bottom;
        public int Height => height;
        public int UsedWidth { get; set; }
    }
}
