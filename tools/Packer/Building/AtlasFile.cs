/*
 * Packs the pictures of a folder into one square texture and writes three sorts of asset for it: a
 * holder that lists the sprites, the texture, and a sprite for each picture. Add reads the
 * pictures, lets Place look for a layout on ever larger pages, then has Copy paint each picture
 * where Place put it. The positions live in the Piece objects themselves, so Copy, Holder and
 * Sprite give right results only after Place has returned true. Border and pivot are looked up by
 * path while the holder and the sprites are written.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Joins the pictures of a folder into one texture and cuts a sprite for each. Beside a picture may stand its
/// border and pivot.</summary>
internal static class AtlasFile
{
    /// <summary>
    /// Free pixels to the right of and below each picture. Copy fills them: with a picture 10 wide
    /// at 0, the next stands at 12, column 10 repeats the first one's edge and column 11 the second
    /// one's.
    /// </summary>
    const int Padding = 2;
    const int LargestSize = 2048;

    public static void Add(BundleWriter bundle, string folder, IReadOnlyList<string> paths, SourceReader sources)
    {
        var read = new List<Piece>();
        SourceException.ForAll(paths, path =>
        {
            var picture = PictureFile.Pixels(sources, path);
            read.Add(new Piece(path, picture.Width, picture.Height, picture.Bytes));
        });
        // Place fills rows from the left, and with the tallest first little height is lost in a
        // row. The path settles ties, so that the same pictures give the same layout.
        var pictures = read.OrderByDescending(static piece => piece.Height).ThenBy(static piece => piece.Path,
            StringComparer.Ordinal).ToArray();

        var size = 64;
        // Tries 64, 128 and so on up to 2048. Each try places the pictures from the start and
        // overwrites the positions of the one that failed.
        while (!Place(pictures, size))
            if ((size *= 2) > LargestSize)
                throw new SourceException(folder, 0, $"the pictures do not fit {LargestSize} x {LargestSize} pixels");
        var page = new byte[size * size * 4];
        foreach (var piece in pictures)
            Copy(piece, page, size);

        var name = Path.GetFileName(folder);
        // Holds the same objects as the other array, with their positions, only in another order.
        // The index here is also the sprite's place in the holder's lists.
        var sprites = pictures.OrderBy(static piece => piece.Path, StringComparer.Ordinal).ToArray();

        // Atlases know the last sprite of a name.
        sources.WarnOfNamesakes(sprites.Select(static piece => piece.Path).Reverse(), Path.GetFileNameWithoutExtension!);
        // Reference 0 is the texture and sprite i is reference i + 1; Holder counts on this order.
        bundle.Add(name, AssetKind.Data, AssetIds.Of(folder, "atlas"), Holder(sprites, sources),
            [new AssetReference("", AssetIds.Of(folder)),
                .. sprites.Select(static piece => new AssetReference("", AssetIds.Of(piece.Path)))]);
        // One picture that asks to be readable makes the whole page readable.
        var texture = new TextureData(size, size, page)
        {
            IsReadable = paths.Any(path => PictureFile.IsReadable(sources, path)),
        };
        bundle.Add(name, AssetKind.Texture, AssetIds.Of(folder), texture.ToArray());
        foreach (var piece in sprites)
            bundle.Add(Path.GetFileNameWithoutExtension(piece.Path), AssetKind.Sprite, AssetIds.Of(piece.Path),
                Sprite(piece, sources),
                [new AssetReference("", AssetIds.Of(folder))]);
    }

    /// <summary>Rows of falling height.</summary>
    static bool Place(Piece[] pieces, int size)
    {
        var (x, y, row) = (0, 0, 0);
        foreach (var piece in pieces)
        {
            var (width, height) = (piece.Width + Padding, piece.Height + Padding);
            // The row is full, so the next one begins below the tallest piece of this one.
            if (x + width > size)
                (x, y, row) = (0, y + row, 0);
            // Padding counts at the page's edge too: a page of 64 takes a picture of 62 x 62 at
            // most.
            if (width > size || y + height > size)
                return false;
            (piece.X, piece.Y) = (x, y);
            x += width;
            row = Math.Max(row, height);
        }

        return true;
    }

    /// <summary>With its outermost pixels once more around it: enlarged pictures do not fade there.</summary>
    static void Copy(Piece piece, byte[] page, int size)
    {
        var from = MemoryMarshal.Cast<byte, uint>(piece.Pixels);
        var to = MemoryMarshal.Cast<byte, uint>(page.AsSpan());
        // Runs from one row above the picture, if there is one, to one row below; the padding
        // keeps that last row on the page.
        for (var y = Math.Max(piece.Y - 1, 0); y <= piece.Y + piece.Height; y++)
        {
            // The clamp repeats the edge rows: for a picture 10 high at 12, page row 11 reads row
            // 0 and page row 22 reads row 9.
            var row = from.Slice(Math.Clamp(y - piece.Y, 0, piece.Height - 1) * piece.Width, piece.Width);
            var target = to.Slice(y * size, size);
            row.CopyTo(target[piece.X..]);
            target[piece.X + piece.Width] = row[^1];
            if (piece.X > 0)
                target[piece.X - 1] = row[0];
        }
    }

    /// <summary>The list by which panels find a sprite of an atlas: texture first, then the sprites in order of
    /// name.</summary>
    static byte[] Holder(Piece[] sprites, SourceReader sources) => RecordData.ToArray(value => value.Record(2, () =>
    {
        value.Field("type");
        value.Text("UILib.UIAtlasHolder");
        value.Field("fields");
        value.Record(6, () =>
        {
            value.Field("uiAtlas");
            value.Asset(0);
            List("spriteArray", i => value.Asset(i + 1));
            List("nameArray", i => value.Text(Path.GetFileNameWithoutExtension(sprites[i].Path)));
            List("rectArray", i => value.Numbers(Area(sprites[i])));
            List("pivotArray", i => value.Numbers(Pivot(sprites[i], sources)));
            List("borderArray", i => value.Numbers(Border(sprites[i], sources)));
        });

        void List(string name, Action<int> write)
        {
            value.Field(name);
            // All lists have the same length and order, so one index means the same sprite in
            // each.
            value.List(sprites.Length, () =>
            {
                for (var i = 0; i < sprites.Length; i++)
                    write(i);
            });
        }
    }));

    static float[] Area(Piece piece) => [piece.X, piece.Y, piece.Width, piece.Height];

    /// <summary>
    /// The middle of the picture, unless its settings name a pivot.
    /// </summary>
    static float[] Pivot(Piece piece, SourceReader sources) =>
        Setting(piece, sources, "pivot")?.Numbers(2, 2) ?? [0.5f, 0.5f];

    static float[] Border(Piece piece, SourceReader sources) =>
        Setting(piece, sources, "border")?.Numbers(4, 4) ?? [0, 0, 0, 0];

    static SourceValue? Setting(Piece piece, SourceReader sources, string name) =>
        PictureFile.Settings(sources, piece.Path)?.Find(name);

    static byte[] Sprite(Piece piece, SourceReader sources) => RecordData.ToArray(value => value.Record(4, () =>
    {
        value.Field("Texture");
        value.Asset(0);
        value.Field("Rect");
        value.Numbers(Area(piece));
        value.Field("Pivot");
        value.Numbers(Pivot(piece, sources));
        value.Field("Border");
        value.Numbers(Border(piece, sources));
    }));

    /// <summary>
    /// A class and not a struct, because Place writes the position into objects that two arrays
    /// share.
    /// </summary>
    sealed record Piece(string Path, int Width, int Height, byte[] Pixels)
    {
        public int X { get; set; }

        public int Y { get; set; }
    }
}
