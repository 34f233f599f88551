using System.Buffers.Binary;
using StbImageSharp;

namespace Kelmo.Engine;

/// <summary>PNG and JPEG. Files count rows from the top, pictures from the bottom.</summary>
internal static class PictureFile
{
    /// <summary>Those of the largest photos.</summary>
    const int MostPixels = 8192 * 6144;

    /// <summary>Up to so many for each pixel while a picture is decoded.</summary>
    const int BytesForDecoding = 20;

    const int FewPixels = 1 << 20;

    internal static ReadOnlySpan<byte> PngSignature => [0x89, (byte)'P', (byte)'N', (byte)'G', (byte)'\r', (byte)'\n', 0x1A, (byte)'\n'];

    /// <summary>Null when the bytes are no picture, or one that is larger than the limit.</summary>
    public static Picture? Decode(byte[] bytes, int maxSide)
    {
        try
        {
            return Read(bytes, maxSide);
        }
        catch (AssetFormatException)
        {
            return null;
        }
    }

    /// <summary>The bytes that its pixels take; 0 when it is no picture.</summary>
    public static long SizeOf(byte[] bytes)
    {
        using var stream = new PictureStream(bytes);
        try
        {
            return ImageInfo.FromStream(stream) is { } info ? (long)info.Width * info.Height * 4 : 0;
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            return 0;
        }
    }

    /// <summary>Takes memory for the pixels only after a look at the size.</summary>
    /// <exception cref="AssetFormatException">No picture, or one that is larger than the limit.</exception>
    public static Picture Read(byte[] bytes, int maxSide)
    {
        try
        {
            CheckChunks(bytes);
            using var stream = new PictureStream(bytes);
            var info = ImageInfo.FromStream(stream) ?? throw new AssetFormatException("no picture that can be read");
            if (info.Width > maxSide || info.Height > maxSide)
                throw new AssetFormatException(
                    $"{info.Width} x {info.Height} pixels are too many: {maxSide} on each side can be shown");
            var count = (long)info.Width * info.Height;
            if (count > MostPixels)
                throw new AssetFormatException($"{info.Width} x {info.Height} pixels are too many");
            if (count > FewPixels && !ObjectMemory.HasRoom(count * BytesForDecoding))
                throw new AssetFormatException("there is no room for more large pictures");
            stream.Position = 0;
            var image = ImageResult.FromStream(stream, ColorComponents.RedGreenBlueAlpha);
            return new Picture(image.Width, image.Height, TextureFormat.Rgba32, Flip(image.Data, image.Height));
        }
        catch (Exception exception) when (exception is not (OutOfMemoryException or AssetFormatException))
        {
            // The decoder reports broken files by whatever its code runs into.
            throw new AssetFormatException($"no picture: {exception.Message}");
        }
    }

    public static byte[] EncodePng(Picture picture) => PngWriter.Write(picture);

    /// <summary>The decoder takes as much memory as a part of a PNG asks for, however short the file is.</summary>
    static void CheckChunks(ReadOnlySpan<byte> bytes)
    {
        const int around = 12;
        if (!bytes.StartsWith(PngSignature))
            return;
        for (bytes = bytes[PngSignature.Length..]; bytes.Length >= around;)
        {
            var length = BinaryPrimitives.ReadUInt32BigEndian(bytes);
            if (length > bytes.Length - around)
                throw new AssetFormatException("no picture: it is cut off");
            bytes = bytes[(around + (int)length)..];
        }
    }

    /// <summary>In place: large pictures take enough memory as it is.</summary>
    static byte[] Flip(byte[] bytes, int height)
    {
        var length = bytes.Length / height;
        var kept = new byte[length];
        for (var y = 0; y < height / 2; y++)
        {
            var upper = bytes.AsSpan(y * length, length);
            var lower = bytes.AsSpan((height - 1 - y) * length, length);
            upper.CopyTo(kept);
            lower.CopyTo(upper);
            kept.CopyTo(lower);
        }

        return bytes;
    }
}
