using System.Runtime.InteropServices;
using StbImageSharp;
using StbImageWriteSharp;

namespace Kelmo.Engine;

/// <summary>PNG and JPEG. Files count rows from the top, pictures from the bottom.</summary>
internal static class PictureFile
{
    /// <summary>
    /// Null when the bytes are no picture, or one that is larger than the limit; memory is taken only after that.
    /// </summary>
    public static Picture? Decode(byte[] bytes, int maxSide)
    {
        try
        {
            using var stream = new MemoryStream(bytes, writable: false);
            if (ImageInfo.FromStream(stream) is not { } info || info.Width > maxSide || info.Height > maxSide)
                return null;
            var image = ImageResult.FromMemory(bytes, StbImageSharp.ColorComponents.RedGreenBlueAlpha);
            return new Picture(image.Width, image.Height, TextureFormat.Rgba32, Flipped(image.Data, image.Height));
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            // The decoder reports broken files by whatever its code runs into.
            return null;
        }
    }

    public static byte[] EncodePng(Picture picture)
    {
        var bytes = Flipped(picture.To(TextureFormat.Rgba32).Bytes, picture.Height);
        using var stream = new MemoryStream();
        new ImageWriter().WritePng(
            bytes, picture.Width, picture.Height, StbImageWriteSharp.ColorComponents.RedGreenBlueAlpha, stream);
        return stream.ToArray();
    }

    static byte[] Flipped(ReadOnlySpan<byte> bytes, int height)
    {
        var flipped = new byte[bytes.Length];
        var row = bytes.Length / height;
        for (var y = 0; y < height; y++)
            bytes.Slice(y * row, row).CopyTo(flipped.AsSpan((height - 1 - y) * row));
        return flipped;
    }
}
