namespace Kelmo.Packer;

/// <summary>Writes each file for the resource server as it is, and for the package as its options say.</summary>
internal sealed class OutputFolder(string root, PackOptions options)
{
    readonly HashSet<string> written = new(StringComparer.Ordinal);

    public string Package => Path.Combine(root, "package");

    /// <summary>All files of this run, from the output folder on.</summary>
    public string[] Written => [.. written.Select(path => Path.GetRelativePath(root, path)).Order(StringComparer.Ordinal)];

    public string Server => Path.Combine(root, "server");

    /// <summary>Bundles bear other names in a remapped package.</summary>
    public static string StoredName(string path, PackOptions options) => options.IsRemapped && IsBundle(path)
        ? $"{PackageLayout.ResourceRoot}/data/{AssetIds.Of(path):x16}"
        : path;

    public bool Exists(string path, bool isInPackage, bool isOnServer) =>
        (!isInPackage || File.Exists(Path.Combine(Package, StoredName(path, options))))
        && (!isOnServer || File.Exists(Path.Combine(Server, path)));

    public void ToServer(string path, byte[] bytes) => Write(Path.Combine(Server, path), bytes);

    public void ToPackage(string path, byte[] bytes, bool isText = false)
    {
        var stored = bytes;
        if (IsBundle(path) && options.BundleKey != 0)
            BlockScrambler.MaskInPlace(stored = [.. bytes], options.BundleKey);
        else if (IsBundle(path) && options.Offset > 0)
            stored = [.. Filler(options.Offset), .. bytes];
        else if (isText && options.TextKey != 0)
            BlockScrambler.MaskInPlace(stored = [.. bytes], options.TextKey);
        Write(Path.Combine(Package, StoredName(path, options)), stored);
    }

    /// <summary>A file that is there already and still right.</summary>
    public void Keep(string path, bool isInPackage, bool isOnServer)
    {
        lock (written)
        {
            if (isInPackage)
                written.Add(Path.GetFullPath(Path.Combine(Package, StoredName(path, options))));
            if (isOnServer)
                written.Add(Path.GetFullPath(Path.Combine(Server, path)));
        }
    }

    /// <summary>Files of the last run that nothing asks for any more. Whatever else lies there is not ours.</summary>
    public void RemoveRest(string[] earlier)
    {
        foreach (var path in earlier)
            if (new FileInfo(Path.Combine(root, path)) is { Exists: true } file && !written.Contains(file.FullName))
                file.Delete();
    }

    static bool IsBundle(string path) => path.EndsWith(PackageLayout.BundleExtension, StringComparison.Ordinal);

    static byte[] Filler(int size)
    {
        var bytes = new byte[size];
        new Random(size).NextBytes(bytes);
        return bytes;
    }

    void Write(string path, byte[] bytes)
    {
        lock (written)
            written.Add(Path.GetFullPath(path));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}
