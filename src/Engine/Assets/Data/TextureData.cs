namespace Kelmo.Engine;

/// <summary>A picture as bundles store it: four bytes a pixel, red first, the bottom row first.</summary>
public sealed record TextureData(int Width, int Height, byte[] Pixels)
{
    public bool IsSmooth { get; init; } = true;

    public bool Repeats { get; init; }

    public bool HasMips { get; init; }

    /// <summary>The program can read its pixels, also when they are in graphics memory.</summary>
    public bool IsReadable { get; init; }

    internal static TextureData Read(BinaryReader reader)
    {
        var (width, height) = (reader.ReadInt32(), reader.ReadInt32());
        var flags = reader.ReadByte();
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        if (width <= 0 || height <= 0 || (long)width * height * 4 != left)
            throw new AssetFormatException("the picture has another size than it says");
        return new TextureData(width, height, reader.ReadBytes((int)left))
        {
            IsSmooth = (flags & 1) != 0,
            Repeats = (flags & 2) != 0,
            HasMips = (flags & 4) != 0,
            IsReadable = (flags & 8) != 0,
        };
    }

    public byte[] ToArray()
    {
        // Of just this size: pictures are large.
        var bytes = new byte[2 * sizeof(int) + 1 + Pixels.Length];
        using var writer = new BinaryWriter(new MemoryStream(bytes));
        writer.Write(Width);
        writer.Write(Height);
        writer.Write((byte)((IsSmooth ? 1 : 0) | (Repeats ? 2 : 0) | (HasMips ? 4 : 0) | (IsReadable ? 8 : 0)));
        writer.Write(Pixels);
        return bytes;
    }
}
