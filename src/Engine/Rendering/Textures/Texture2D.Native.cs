namespace Kelmo.Engine;

/// <content>Handles of textures are numbers of our own, never addresses: a wrong one is an error.</content>
public sealed partial class Texture2D
{
    Texture? shown;

    /// <summary>A texture that shows the pixels of another one.</summary>
    public static Texture2D FromNative(int width, int height, TextureFormat format, bool mipChain, bool linear, nint handle)
    {
        var source = OfHandle(handle);
        return new Texture2D(width, height, format, mipChain, linear) { shown = source };
    }

    /// <summary>Shows the pixels of the texture with this handle, as long as that one lives.</summary>
    public void UseNative(nint handle)
    {
        var source = OfHandle(handle);
        for (var next = source; next is not null; next = (next as Texture2D)?.shown)
            if (ReferenceEquals(next, this))
                throw new ArgumentException($"{source.Name} already shows {Name}");
        shown = source;
    }

    /// <summary>Takes over the first pixels of the texture with this handle, byte by byte.</summary>
    public void LoadRawData(nint handle, int byteCount)
    {
        if (OfHandle(handle) is not Texture2D source)
            throw new ArgumentException("only pictures that the program can read have bytes");
        var bytes = source.Level(0).Bytes;
        if (byteCount < 0 || byteCount > bytes.Length)
            throw new ArgumentOutOfRangeException(nameof(byteCount), byteCount, $"{source.Name} has {bytes.Length} bytes");
        LoadRawData(bytes.AsSpan(0, byteCount));
    }

    internal override GpuHandle Ready(GraphicsDevice device)
    {
        Texture source = this;
        while (source is Texture2D { shown: { } next } && next.IsAlive)
            source = next;
        return ReferenceEquals(source, this) ? base.Ready(device) : source.Ready(device);
    }

    static Texture OfHandle(nint handle) =>
        Runtime.Current.Objects.Find(checked((int)handle)) is Texture { IsCube: false } texture
            ? texture
            : throw new ArgumentException("this is no handle of a flat texture");
}
