/*
 * Keeps the pixels of a flat texture in main memory and copies them to graphics memory when Upload
 * runs. levels[0] holds the full picture; Level hands out a level and makes missing smaller ones
 * by halving. Take brings in a whole new picture, at construction, in Resize and in Show, and
 * resets the state that belonged to the old one. The pixel setters write into a level only, so the
 * order is to write, then call Apply, which sets the flags that Upload reads. Once an upload has
 * dropped the pixels, reading and writing throw until Take brings new ones.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A flat picture whose pixels the program can write, and read unless they were given up. Rows from the bottom.
/// </summary>
public sealed partial class Texture2D : Texture
{
    static readonly byte[] OnePixel = [255, 255, 255, 255];

    /// <summary>
    /// Must be set before Take is called, because Take sizes the level array by MipCount.
    /// </summary>
    readonly bool hasMips;
    /// <summary>
    /// A null above index 0 is a level not made yet; a null at index 0 means that the pixels were
    /// given up.
    /// </summary>
    Picture?[] levels = [];
    /// <summary>
    /// Makes Upload send the whole picture. It starts true, so a new texture is sent without a call
    /// to Apply.
    /// </summary>
    bool isChanged = true;
    /// <summary>
    /// True when the smaller levels in memory are sent as they are; otherwise the graphics device
    /// generates them from level 0.
    /// </summary>
    bool levelsAreOwn;
    /// <summary>
    /// Carried out only at the end of a full upload, so the pixels stay readable until then.
    /// </summary>
    bool dropsPixels;

    /// <summary>Graphics memory has all others.</summary>
    (int From, int To) changedRows;

    public Texture2D(int width, int height) : this(width, height, TextureFormat.Rgba32, true)
    {
    }

    public Texture2D(int width, int height, GraphicsFormat format, TextureCreation flags)
        : this(width, height, Formats.Readable(format), (flags & TextureCreation.MipChain) != 0)
    {
    }

    public Texture2D(int width, int height, TextureFormat format, bool mipChain)
    {
        CheckSize(width, height);
        hasMips = mipChain;
        Format = format;
        Take(new Picture(width, height, format));
    }

    /// <summary>The pixels are the texture's own from now on.</summary>
    internal Texture2D(Picture picture, bool mipChain)
    {
        CheckSize(picture.Width, picture.Height);
        hasMips = mipChain;
        Format = picture.Format;
        Take(picture);
    }

    /// <param name="linear">Has no effect: colours are never converted.</param>
    public Texture2D(int width, int height, TextureFormat format, bool mipChain, bool linear)
        : this(width, height, format, mipChain)
    {
    }

    public static Texture2D White => Runtime.Current.Rendering.Textures.White;

    /// <summary>Black and fully transparent.</summary>
    public static Texture2D Black => Runtime.Current.Rendering.Textures.None;

    /// <summary>
    /// Counts halvings of the longer side down to 1. 256 by 64 gives 1 + 8 = 9 levels; 300 by 200
    /// gives 9 too, as Log2 rounds down.
    /// </summary>
    public int MipCount => hasMips ? 1 + BitOperations.Log2((uint)Math.Max(Width, Height)) : 1;

    public TextureFormat Format { get; }

    public override bool IsReadable => levels[0] != null;

    internal override long HeldBytes => base.HeldBytes + levels.Sum(static level => level?.Bytes.LongLength ?? 0);

    /// <summary>All share it, and nobody may give it other pixels.</summary>
    internal bool IsFixed { get; set; }

    private protected override bool HasMips => hasMips;

    /// <summary>The present pixels, as one block.</summary>
    internal Picture Pixels => Level(0);

    public byte[] GetRawData()
    {
        // Handed out as a copy, so writing to the array leaves the texture alone.
        var present = Level(0).Bytes;
        var bytes = ObjectMemory.NewArray<byte>(present.Length);
        present.CopyTo(bytes, 0);
        return bytes;
    }

    public Colour[] GetPixels() => GetPixels(0);

    public Colour[] GetPixels(int mip)
    {
        var level = Level(mip);
        return GetPixels(0, 0, level.Width, level.Height, mip);
    }

    public Colour[] GetPixels(int x, int y, int blockWidth, int blockHeight) => GetPixels(x, y, blockWidth, blockHeight, 0);

    public Colour[] GetPixels(int x, int y, int blockWidth, int blockHeight, int mip)
    {
        var level = Level(mip);
        // Before memory is taken: scripts may ask for any size.
        level.CheckBlock(x, y, blockWidth, blockHeight);
        var colours = ObjectMemory.NewArray<Colour>(blockWidth * blockHeight);
        level.CopyTo(x, y, blockWidth, blockHeight, colours);
        return colours;
    }

    public Colour32[] GetPixels32(int mip = 0)
    {
        var level = Level(mip);
        var colours = ObjectMemory.NewArray<Colour32>(level.Width * level.Height);
        level.CopyTo(0, 0, level.Width, level.Height, colours);
        return colours;
    }

    public void SetPixel(int x, int y, Colour colour) => Level(0)[Wrapped(x, Width, WrapU), Wrapped(y, Height, WrapV)] = colour;

    public void SetPixels(Colour[] colours, int mip = 0)
    {
        var level = Level(mip);
        SetPixels(0, 0, level.Width, level.Height, colours, mip);
    }

    /// <summary>
    /// A smaller level written here lasts only if Apply is then called without updateMips; with it,
    /// the level is cleared and made again from level 0.
    /// </summary>
    public void SetPixels(int x, int y, int blockWidth, int blockHeight, Colour[] colours, int mip = 0) =>
        Level(mip).CopyFrom(x, y, blockWidth, blockHeight, colours);

    /// <summary>Outside the edges, the texture's wrap mode decides.</summary>
    public Colour GetPixel(int x, int y) => Level(0)[Wrapped(x, Width, WrapU), Wrapped(y, Height, WrapV)];

    public Colour GetPixelBilinear(float u, float v)
    {
        // Pixel centres lie at halves, hence the 0.5. With a width of 4, u = 0.5 gives x = 1.5, an
        // equal mix of columns 1 and 2. At u = 0 the left column is -1, which GetPixel resolves by
        // the wrap mode.
        var (x, y) = (u * Width - 0.5f, v * Height - 0.5f);
        var (left, bottom) = (Maths.ToInt32(MathF.Floor(x)), Maths.ToInt32(MathF.Floor(y)));
        return Colour.Lerp(
            Colour.Lerp(GetPixel(left, bottom), GetPixel(left + 1, bottom), x - left),
            Colour.Lerp(GetPixel(left, bottom + 1), GetPixel(left + 1, bottom + 1), x - left),
            y - bottom);
    }

    public void LoadRawData(byte[] bytes) => LoadRawData(bytes.AsSpan());

    void LoadRawData(ReadOnlySpan<byte> bytes)
    {
        var present = Level(0).Bytes;
        // Too few bytes throw before anything is written; surplus bytes at the end are ignored.
        if (bytes.Length < present.Length)
            throw new ArgumentException($"{Name} takes {present.Length} bytes, not {bytes.Length}", nameof(bytes));
        bytes[..present.Length].CopyTo(present);
    }

    /// <summary>Shows what was written since the last call.</summary>
    public void Apply(bool updateMips = true, bool makeUnreadable = false)
    {
        CheckChange();
        // Called for its check alone: it throws when the pixels were given up, before a flag is
        // changed.
        _ = Level(0);
        isChanged = true;
        dropsPixels = makeUnreadable;
        // Without any smaller level in memory there is nothing of its own to send, so the device
        // generates them even when updateMips is false.
        levelsAreOwn = !updateMips && Array.Exists(levels[1..], static level => level != null);
        if (!updateMips)
            return;
        // Drops the smaller levels made from older pixels; Level makes them again on demand.
        Array.Clear(levels, 1, levels.Length - 1);
        IncrementUpdateCount();
    }

    /// <summary>The same for some rows of a large texture without smaller levels.</summary>
    internal void ApplyRows(int from, int to)
    {
        // The end row is exclusive, and To = 0 means that nothing is pending. Pending rows 10 to
        // 20 joined with 30 to 40 become 10 to 40, so the rows between are sent as well.
        changedRows = changedRows.To > 0 ? (Math.Min(changedRows.From, from), Math.Max(changedRows.To, to)) : (from, to);
        IncrementUpdateCount();
    }

    public bool Resize(int newWidth, int newHeight) => Resize(newWidth, newHeight, Format, hasMips);

    /// <summary>The pixels become clear. False when the format differs: it is fixed.</summary>
    public bool Resize(int newWidth, int newHeight, TextureFormat format, bool mips)
    {
        CheckSize(newWidth, newHeight);
        if (format != Format)
            return false;
        Take(new Picture(newWidth, newHeight, Format));
        return true;
    }

    /// <summary>Copies from the active target, counted from its bottom left.</summary>
    public void ReadPixels(Rect source, int x, int y, bool recalculateMips = false)
    {
        var area = new PixelArea(
            Maths.ToInt32(source.X), Maths.ToInt32(source.Y), Maths.ToInt32(source.Width), Maths.ToInt32(source.Height));
        // Reads in a format close to the texture's own, so that float textures keep values that
        // bytes could not hold; To then converts to the exact format.
        var format = Format switch
        {
            TextureFormat.RgbaHalf or TextureFormat.RgbaFloat or TextureFormat.RFloat => TextureFormat.RgbaFloat,
            TextureFormat.Rgb24 => TextureFormat.Rgb24,
            _ => TextureFormat.Rgba32,
        };
        Level(0).CopyFrom(x, y, Runtime.Current.Rendering.ReadActive(area, format).To(Format));
    }

    public void SetPixels32(Colour32[] colours, int mip = 0)
    {
        var level = Level(mip);
        SetPixels32(0, 0, level.Width, level.Height, colours, mip);
    }

    public void SetPixels32(int x, int y, int blockWidth, int blockHeight, Colour32[] colours, int mip = 0) =>
        Level(mip).CopyFrom(x, y, blockWidth, blockHeight, colours);

    /// <summary>Shows these pixels from now on. The texture takes their size.</summary>
    internal void Show(Picture picture, bool makeUnreadable)
    {
        // Converted first, because Format is fixed at construction and Upload relies on it.
        Take(picture.To(Format));
        dropsPixels = makeUnreadable;
    }

    private protected override EngineObject Duplicate()
    {
        var copy = new Texture2D(Width, Height, Format, hasMips)
        {
            Name = Name,
            FilterMode = FilterMode,
            WrapU = WrapU,
            WrapV = WrapV,
            AnisotropyLevel = AnisotropyLevel,
            MipBias = MipBias,
        };
        // Throws if the pixels were given up. Only level 0 is copied, and IsFixed is not, so the
        // copy of a shared texture may be changed.
        copy.LoadRawData(Level(0).Bytes);
        return copy;
    }

    private protected override void Upload(GraphicsDevice device, GpuHandle target)
    {
        var (from, to) = changedRows;
        // Cleared on each path: either the rows are sent below, or a full send covers them.
        changedRows = default;
        // An unchanged texture is still sent whole when FindsRoom returns true.
        if (!isChanged && !FindsRoom(device, SizeInGraphicsMemory))
        {
            if (to > 0 && target.Size > 0)
                SendRows(device, target, 0, from, to - from);
            return;
        }

        isChanged = false;
        var format = Formats.Of(Format);
        // Lacking room, one white pixel is sent instead. The return comes before the pixels are
        // dropped, so a later call can still send the real picture.
        if (!hasStorage && !HasRoom(device, target, SizeInGraphicsMemory))
        {
            device.SetPixels(target, -1, 0, 1, 1, GraphicsFormat.Rgba8, OnePixel);
            return;
        }

        for (var mip = 0; mip < (levelsAreOwn ? MipCount : 1); mip++)
        {
            var level = Level(mip);
            if (hasStorage)
                SendRows(device, target, mip, 0, level.Height);
            else
                device.SetPixels(target, -1, mip, level.Width, level.Height, format, level.Bytes);
        }

        if (hasMips && !levelsAreOwn)
            device.GenerateMips(target, isCube: false);
        target.Size = SizeInGraphicsMemory;
        // The array keeps its length, so Level still accepts valid indices and reports that the
        // pixels were given up.
        if (dropsPixels)
            levels = new Picture?[levels.Length];
    }

    static int Wrapped(int position, int size, TextureWrapMode mode)
    {
        if (mode == TextureWrapMode.Clamp)
            return Math.Clamp(position, 0, size - 1);
        var period = mode == TextureWrapMode.Mirror ? size * 2 : size;
        // The remainder is negative for negative positions, so the period is added and the
        // remainder taken again: size 4, repeat, -1 gives (-1 + 4) % 4 = 3. Mirrored, the period
        // is 8 and position 5 gives 8 - 1 - 5 = 2.
        var turn = (position % period + period) % period;
        return turn < size ? turn : size * 2 - 1 - turn;
    }

    void CheckChange()
    {
        if (IsFixed)
            throw new InvalidOperationException($"the texture {Name} cannot be changed: all share it");
    }

    void Take(Picture picture)
    {
        // Comes first, so that a shared texture throws before its storage is freed.
        CheckChange();
        var size = (picture.Width, picture.Height);
        // Width is still 0 during construction, so the first size does not count as a change.
        if (Width > 0 && size != Size)
            SizeChanges++;
        if (hasStorage)
            Free();
        (hasStorage, sent) = (false, default);
        // Must precede the next line, since MipCount depends on Width and Height.
        Size = size;
        levels = new Picture?[MipCount];
        levels[0] = picture;
        isChanged = true;
        levelsAreOwn = false;
    }

    /// <summary>A smaller level is made of the next larger one when it is first asked for.</summary>
    Picture Level(int mip)
    {
        // As uint a negative index becomes huge, so one comparison catches both ends.
        if ((uint)mip >= (uint)levels.Length)
            throw new ArgumentOutOfRangeException(nameof(mip), mip, $"{Name} has {levels.Length} mip levels");
        if (levels[0] == null)
            throw new InvalidOperationException($"the pixels of {Name} were given up when they were drawn");
        // The recursion ends at level 0, which was just checked, and stores each level on its way
        // back. Stored levels do not follow later writes to level 0 until Apply clears them.
        return levels[mip] ??= Level(mip - 1).Half();
    }
}
