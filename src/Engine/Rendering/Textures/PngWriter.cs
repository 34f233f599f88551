/*
 * Turns a picture into a whole PNG file in memory. Write brings the pixels to three or four bytes
 * each, lets WriteRows filter them into a zlib stream, and then wraps header, pixels and end mark
 * with WriteChunk. Each chunk closes with a CRC-32, which Checksum takes byte by byte from a table
 * that Remainder fills once.
 */
using System.Buffers.Binary;
using System.IO.Compression;

namespace Kelmo.Engine;

/// <summary>
/// Writes PNG files in the quickest way: the game stands still until a screenshot is kept, for some 25 ms at 1920 x 1080. Half
/// the size would take four times as long.
/// </summary>
static class PngWriter
{
    const byte DifferenceToTheLeft = 1;

    static readonly uint[] Remainders = [.. Enumerable.Range(0, 256).Select(static value => Remainder((uint)value))];

    public static byte[] Write(Picture picture)
    {
        var hasAlpha = picture.Format != TextureFormat.Rgb24;
        if (hasAlpha)
            picture = picture.To(TextureFormat.Rgba32);
        // The last three bytes stay 0: deflate, the standard filters, no interlacing.
        var header = new byte[13];
        BinaryPrimitives.WriteInt32BigEndian(header, picture.Width);
        BinaryPrimitives.WriteInt32BigEndian(header.AsSpan(4), picture.Height);
        (header[8], header[9]) = (8, (byte)(hasAlpha ? 6 : 2));
        using var pixels = new MemoryStream();
        // Disposing the compressor writes its last block and checksum, so this must end before the
        // length of the pixels is read.
        using (var compressed = new ZLibStream(pixels, CompressionLevel.Fastest, leaveOpen: true))
            WriteRows(compressed, picture);
        using var file = new MemoryStream((int)pixels.Length + 100);
        file.Write(PictureFile.PngSignature);
        WriteChunk(file, "IHDR"u8, header);
        WriteChunk(file, "IDAT"u8, pixels.GetBuffer().AsSpan(0, (int)pixels.Length));
        WriteChunk(file, "IEND"u8, []);
        return file.ToArray();
    }

    /// <summary>Neighbours are alike, so that little remains to be kept of each pixel.</summary>
    static void WriteRows(Stream stream, Picture picture)
    {
        var size = Picture.BytesPerPixel(picture.Format);
        var length = picture.Width * size;
        var written = new byte[1 + length];
        written[0] = DifferenceToTheLeft;
        // PNG starts with the top row, so the last row in memory goes first.
        for (var y = picture.Height - 1; y >= 0; y--)
        {
            var row = picture.Bytes.AsSpan(y * length, length);
            row[..size].CopyTo(written.AsSpan(1));
            // Differences wrap around: 3 after 250 is kept as 9, and a reader gets 259, which is 3
            // again in a byte.
            for (var i = size; i < row.Length; i++)
                written[1 + i] = (byte)(row[i] - row[i - size]);
            stream.Write(written);
        }
    }

    static void WriteChunk(Stream file, ReadOnlySpan<byte> name, ReadOnlySpan<byte> content)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, content.Length);
        file.Write(number);
        file.Write(name);
        file.Write(content);
        // The checksum covers name and content but not the length; it starts with all bits set and
        // is inverted at the end.
        BinaryPrimitives.WriteUInt32BigEndian(number, ~Checksum(Checksum(uint.MaxValue, name), content));
        file.Write(number);
    }

    static uint Checksum(uint sum, ReadOnlySpan<byte> bytes)
    {
        foreach (var value in bytes)
            sum = Remainders[(byte)(sum ^ value)] ^ (sum >> 8);
        return sum;
    }

    static uint Remainder(uint value)
    {
        for (var bit = 0; bit < 8; bit++)
            value = (value & 1) == 0 ? value >> 1 : (value >> 1) ^ 0xEDB88320;
        return value;
    }
}
