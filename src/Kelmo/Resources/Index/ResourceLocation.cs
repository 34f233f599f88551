namespace Kelmo;

/// <summary>Where a resource was when it was asked for. Path and bytes are found when they are first wanted.</summary>
public sealed class ResourceLocation
{
    readonly Lazy<string?> fullPath;
    readonly Lazy<byte[]?> bytes;

    internal ResourceLocation(ResourceIndexManager index, string path, ResourceLocationKind kind)
    {
        Path = path;
        Kind = kind;
        fullPath = new(() => index.GetFullPath(path, kind));
        bytes = new(() => index.ReadBytesAt(path, kind));
    }

    /// <summary>Normalised.</summary>
    public string Path { get; }

    public ResourceLocationKind Kind { get; }

    public bool IsInPackage => Kind == ResourceLocationKind.READ_STREAMINGASSETS;

    /// <summary>Null, after a line in the log, for a resource that is nowhere.</summary>
    public string? FullPath => fullPath.Value;

    /// <summary>As the file holds them. Null, after a line in the log, for a resource that is nowhere.</summary>
    public byte[]? Bytes => bytes.Value;

    public override string ToString() => $"{Path} ({Kind})";
}
