/*
 * Holds an image as one tightly packed byte array and converts between its format and colours.
 * Single pixels go through the indexer, which finds their bytes with Row and hands them to Read or
 * Write. Block copies first call CheckBlock, then work row by row; for Rgba32 most of them skip
 * the per-pixel conversion. To and Half build further pictures on the same parts. Size and format
 * are fixed once constructed, while the bytes stay writable.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Pixels in memory, row by row from the bottom left.</summary>
internal sealed class Picture
{
    /// <summary>
    /// The product is taken as a long: 32768 x 32768 pixels of 4 bytes make 4294967296, which would
    /// wrap to 0 in an int.
    /// </summary>
    public Picture(int width, int height, TextureFormat format)
        : this(width, height, format, ObjectMemory.NewArray<byte>((long)width * height * BytesPerPixel(format)))
    {
    }

    /// <summary>
    /// The array is kept, not copied, so later writes to it show in the picture. Its length must
    /// match exactly, with no padding between rows: 2 x 2 pixels of Rgb24 take 12 bytes.
    /// </summary>
    public Picture(int width, int height, TextureFormat format, byte[] bytes)
    {
        if (bytes.Length != (long)width * height * BytesPerPixel(format))
            throw new ArgumentException($"{width} x {height} pixels do not take {bytes.Length} bytes", nameof(bytes));
        (Width, Height, Format, Bytes) = (width, height, format, bytes);
    }

    public int Width { get; }
    public int Height { get; }
    public TextureFormat Format { get; }
    public byte[] Bytes { get; }

    public Colour this[int x, int y]
    {
        get => Read(Pixel(x, y));
        set => Write(Pixel(x, y), value);
    }

    /// <summary>
    /// Rgba32 and RFloat share the last line. Row uses these sizes for its offsets, so they must
    /// match what Read and Write touch.
    /// </summary>
    public static int BytesPerPixel(TextureFormat format) => format switch
    {
        TextureFormat.Rgb24 => 3,
        TextureFormat.Rgb565 => 2,
        TextureFormat.R8 or TextureFormat.Alpha8 => 1,
        TextureFormat.RgbaHalf => 8,
        TextureFormat.RgbaFloat => 16,
        _ => 4,
    };

    /// <summary>
    /// The colours are packed by the block's width, while the picture's rows lie Width pixels
    /// apart. For a 2 x 2 block at (1, 1), colours[2] is pixel (1, 2). Colours beyond the block are
    /// left as they are.
    /// </summary>
    public void CopyTo(int x, int y, int width, int height, Span<Colour> colours)
    {
        CheckBlock(x, y, width, height, colours.Length);
        for (var row = 0; row < height; row++)
        {
            var target = colours.Slice(row * width, width);
            if (Format == TextureFormat.Rgba32)
            {
                var source = MemoryMarshal.Cast<byte, Colour32>(Row(x, y + row, width));
                for (var column = 0; column < width; column++)
                    target[column] = source[column];
            }
            else
                for (var column = 0; column < width; column++)
                    target[column] = this[x + column, y + row];
        }
    }

    public void CopyFrom(int x, int y, int width, int height, ReadOnlySpan<Colour> colours)
    {
        CheckBlock(x, y, width, height, colours.Length);
        for (var row = 0; row < height; row++)
            for (var column = 0; column < width; column++)
                this[x + column, y + row] = colours[row * width + column];
    }

    public void CopyTo(int x, int y, int width, int height, Span<Colour32> colours)
    {
        CheckBlock(x, y, width, height, colours.Length);
        for (var row = 0; row < height; row++)
        {
            var target = colours.Slice(row * width, width);
            // Colour32 has the byte layout of an Rgba32 pixel, so whole rows are copied without
            // conversion.
            if (Format == TextureFormat.Rgba32)
                Row(x, y + row, width).CopyTo(MemoryMarshal.AsBytes(target));
            else
                for (var column = 0; column < width; column++)
                    target[column] = this[x + column, y + row];
        }
    }

    public void CopyFrom(int x, int y, int width, int height, ReadOnlySpan<Colour32> colours)
    {
        CheckBlock(x, y, width, height, colours.Length);
        for (var row = 0; row < height; row++)
        {
            var source = colours.Slice(row * width, width);
            if (Format == TextureFormat.Rgba32)
                MemoryMarshal.AsBytes(source).CopyTo(Row(x, y + row, width));
            else
                for (var column = 0; column < width; column++)
                    this[x + column, y + row] = source[column];
        }
    }

    /// <param name="block">In the same format.</param>
    public void CopyFrom(int x, int y, Picture block)
    {
        // Only the place is checked here. The bytes are copied as they are, so a block in another
        // format has to go through To first.
        CheckBlock(x, y, block.Width, block.Height);
        for (var row = 0; row < block.Height; row++)
            block.Row(0, row, block.Width).CopyTo(Row(x, y + row, block.Width));
    }

    /// <summary>
    /// Gives this very picture when the format already matches, so writing to the result then
    /// changes this one too. Otherwise each pixel passes through Colour and loses what the new
    /// format lacks: R8 keeps only red.
    /// </summary>
    public Picture To(TextureFormat format)
    {
        if (format == Format)
            return this;
        var converted = new Picture(Width, Height, format);
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
                converted[x, y] = this[x, y];
        return converted;
    }

    /// <summary>The next smaller mip level.</summary>
    public Picture Half()
    {
        // Sides round down but stay at least 1, so 5 x 1 becomes 2 x 1 and the fifth column is not
        // read. A 1 x 1 picture gives 1 x 1 again; a loop over levels must stop there itself.
        var half = new Picture(Math.Max(Width / 2, 1), Math.Max(Height / 2, 1), Format);
        if (Format == TextureFormat.Rgba32)
        {
            HalveBytes(half);
            return half;
        }

        for (var y = 0; y < half.Height; y++)
        {
            for (var x = 0; x < half.Width; x++)
            {
                var (x0, y0) = (x * 2, y * 2);
                // The limit matters for a side of 1, where the only row or column is counted
                // twice.
                var (x1, y1) = (Math.Min(x0 + 1, Width - 1), Math.Min(y0 + 1, Height - 1));
                half[x, y] = (this[x0, y0] + this[x1, y0] + this[x0, y1] + this[x1, y1]) * 0.25f;
            }
        }

        return half;
    }

    /// <summary>The same for the usual format, ten times as fast.</summary>
    void HalveBytes(Picture half)
    {
        const int size = 4;
        // Offsets to the neighbours, in bytes to the right and in rows below; 0 on a side of 1
        // reads the same pixel again.
        var (right, below) = (Width > 1 ? size : 0, Height > 1 ? 1 : 0);
        for (var y = 0; y < half.Height; y++)
        {
            var first = Row(0, y * 2, Width);
            var second = Row(0, y * 2 + below, Width);
            var target = half.Row(0, y, half.Width);
            for (var i = 0; i < target.Length; i++)
            {
                // Skips every second source pixel but keeps the channel: i = 5, green of target
                // pixel 1, gives 4 + 5 = 9, green of source pixel 2. Its neighbour is at 13.
                var at = i / size * size + i;
                // Adding 2 rounds to the nearest instead of down: a sum of 2 gives 1, a sum of 1
                // gives 0. The highest sum, 1020, still gives 255.
                target[i] = (byte)((first[at] + first[at + right] + second[at] + second[at + right] + 2) / 4);
            }
        }
    }

    Span<byte> Pixel(int x, int y) => Row(x, y, 1);

    /// <summary>
    /// A view into Bytes, so writing to it changes the picture. x must lie within the row: AsSpan
    /// checks only against the whole array, and x = Width would reach the next row.
    /// </summary>
    Span<byte> Row(int x, int y, int width)
    {
        var size = BytesPerPixel(Format);
        return Bytes.AsSpan((y * Width + x) * size, width * size);
    }

    public void CheckBlock(int x, int y, int width, int height, int count = int.MaxValue)
    {
        // Subtracting from the picture's size avoids x + width, which could overflow. Empty blocks
        // pass, even at x = Width.
        if (x < 0 || y < 0 || width < 0 || height < 0 || x > Width - width || y > Height - height)
            throw new ArgumentException($"({x}, {y}) {width} x {height} lies outside {Width} x {Height} pixels");
        // The block lies inside the picture, which has at least one byte per pixel, so this
        // product fits an int. Without a count, the default lets it pass.
        if (count < width * height)
            throw new ArgumentException($"{width} x {height} pixels need as many colours, not {count}");
    }

    Colour Read(ReadOnlySpan<byte> pixel)
    {
        switch (Format)
        {
            case TextureFormat.Rgb24:
                return new Colour32(pixel[0], pixel[1], pixel[2]);
            case TextureFormat.Rgb565:
                int bits = MemoryMarshal.Read<ushort>(pixel);
                // Red has the top 5 bits, green the middle 6, blue the low 5: 0x07E0 gives green
                // 63 / 63 = 1 and nothing else.
                return new Colour((bits >> 11) / 31f, (bits >> 5 & 63) / 63f, (bits & 31) / 31f);
            case TextureFormat.R8:
                return new Colour(pixel[0] / 255f, 0, 0);
            case TextureFormat.Alpha8:
                return new Colour(1, 1, 1, pixel[0] / 255f);
            case TextureFormat.RgbaHalf:
                // Half is the 16-bit number type here, not the method above.
                var halves = MemoryMarshal.Cast<byte, Half>(pixel);
                return new Colour((float)halves[0], (float)halves[1], (float)halves[2], (float)halves[3]);
            case TextureFormat.RgbaFloat:
                return MemoryMarshal.Read<Vector4>(pixel);
            case TextureFormat.RFloat:
                return new Colour(MemoryMarshal.Read<float>(pixel), 0, 0);
            default:
                return MemoryMarshal.Read<Colour32>(pixel);
        }
    }

    void Write(Span<byte> pixel, Colour colour)
    {
        // For the formats with 8 bits per channel. The others start from colour, so they do not
        // lose precision to bytes first.
        Colour32 small = colour;
        switch (Format)
        {
            case TextureFormat.Rgb24:
                (pixel[0], pixel[1], pixel[2]) = (small.R, small.G, small.B);
                break;
            case TextureFormat.Rgb565:
                MemoryMarshal.Write(pixel, (ushort)(Scale(colour.R, 31) << 11 | Scale(colour.G, 63) << 5 | Scale(colour.B, 31)));
                break;
            case TextureFormat.R8:
                pixel[0] = small.R;
                break;
            case TextureFormat.Alpha8:
                pixel[0] = small.A;
                break;
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(pixel);
                (halves[0], halves[1], halves[2], halves[3]) = ((Half)colour.R, (Half)colour.G, (Half)colour.B, (Half)colour.A);
                break;
            case TextureFormat.RgbaFloat:
                // Writes the four floats as Colour holds them; Read takes them back as a Vector4,
                // so both must keep the same order.
                MemoryMarshal.Write(pixel, colour);
                break;
            case TextureFormat.RFloat:
                MemoryMarshal.Write(pixel, colour.R);
                break;
            default:
                MemoryMarshal.Write(pixel, small);
                break;
        }
    }

    /// <summary>
    /// Clamping keeps a channel inside its bits: 1.2 x 31 would round to 37, which needs a sixth
    /// bit and would spill into the next channel. Halves round to the even number, so 0.5 x 31 =
    /// 15.5 gives 16.
    /// </summary>
    static int Scale(float value, int top) => (int)MathF.Round(Math.Clamp(value, 0, 1) * top);
}
