using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Makes pictures smaller, without a graphics device.</summary>
public static class PictureScaler
{
    /// <summary>
    /// A PNG of the picture in a PNG or JPEG, no larger than the limits and not distorted; a limit of 0 is none. Null when
    /// the bytes are no picture, or one that is too large to be shown.
    /// </summary>
    public static byte[]? Fit(byte[] file, int maxWidth, int maxHeight)
    {
        if (PictureFile.Decode(file, GraphicsDevice.LargestTexture) is not { } picture)
            return null;
        var scale = Math.Min(Scale(maxWidth, picture.Width), Scale(maxHeight, picture.Height));
        return PictureFile.EncodePng(scale < 1 ? Shrink(picture, scale) : picture);
    }

    static double Scale(int limit, int length) => limit > 0 ? (double)limit / length : 1;

    static Picture Shrink(Picture picture, double scale)
    {
        var small = new Picture(
            Math.Max((int)Math.Round(picture.Width * scale), 1), Math.Max((int)Math.Round(picture.Height * scale), 1),
            picture.Format);
        var source = MemoryMarshal.Cast<byte, Colour32>(picture.Bytes);
        var target = MemoryMarshal.Cast<byte, Colour32>(small.Bytes.AsSpan());
        for (var y = 0; y < small.Height; y++)
        {
            var (top, bottom) = Share(y, small.Height, picture.Height);
            for (var x = 0; x < small.Width; x++)
            {
                var (left, right) = Share(x, small.Width, picture.Width);
                target[y * small.Width + x] = Average(source, picture.Width, left, right, top, bottom);
            }
        }

        return small;
    }

    static (int From, int To) Share(int index, int count, int length) =>
        ((int)((long)index * length / count), (int)((long)(index + 1) * length / count));

    /// <summary>What cannot be seen has no colour to add.</summary>
    static Colour32 Average(ReadOnlySpan<Colour32> pixels, int width, int left, int right, int top, int bottom)
    {
        long red = 0, green = 0, blue = 0, alpha = 0;
        for (var y = top; y < bottom; y++)
        {
            foreach (var pixel in pixels.Slice(y * width + left, right - left))
            {
                red += pixel.R * pixel.A;
                green += pixel.G * pixel.A;
                blue += pixel.B * pixel.A;
                alpha += pixel.A;
            }
        }

        var weight = Math.Max(alpha, 1);
        return new Colour32(
            (byte)(red / weight), (byte)(green / weight), (byte)(blue / weight),
            (byte)(alpha / ((right - left) * (bottom - top))));
    }
}
