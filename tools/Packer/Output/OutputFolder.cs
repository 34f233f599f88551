namespace Kelmo.Packer;

/// <summary>Holds each file for the resource server as it is, and for the package as its options say.</summary>
internal sealed class OutputFolder
{
    const string PackageFolder = "package/", ServerFolder = $"server/{PackageLayout.ResourceRoot}/",
        ArchiveFolders = $"server/{PackageLayout.UpdateFolders}";

    readonly PackOptions options;
    readonly OutputTree package, server;
    readonly HashSet<string> written = new(StringComparer.Ordinal);

    public OutputFolder(string root, PackOptions options)
    {
        this.options = options;
        package = new OutputTree(Path.GetFullPath(Path.Combine(root, PackageFolder[..^1])));

        // The folder above it is where other programs look: it stays the same one.
        server = new OutputTree(Path.GetFullPath(Path.Combine(root, ServerFolder[..^1])));
    }

    /// <summary>All files of this run, from the output folder on.</summary>
    public string[] Written => [.. written.Order(StringComparer.Ordinal)];

    /// <summary>Bundles bear other names in a remapped package.</summary>
    public static string StoredName(string path, PackOptions options) => options.IsRemapped && IsBundle(path)
        ? $"{PackageLayout.ResourceRoot}/data/{AssetIds.Of(path):x16}"
        : path;

    /// <summary>Whole: a power cut may have left less of it.</summary>
    public bool Has(string path, PackedFile file, bool isInPackage)
    {
        var before = IsBundle(path) && options.BundleKey == 0 ? options.Offset : 0;
        return (!isInPackage || IsWhole(package.Files.GetValueOrDefault(StoredName(path, options), -1) - before))
            && (!file.IsServed || IsWhole(server.Files.GetValueOrDefault(InServer(path), -1)));

        // What only the package has may have been changed there by hand.
        bool IsWhole(long length) => length == file.Size || (!file.IsServed && length > 0);
    }

    /// <summary>An empty one counts as missing.</summary>
    public bool HasAll(IEnumerable<string> files) => files.All(file =>
        (file.StartsWith(ServerFolder, StringComparison.Ordinal) ? server.Files.GetValueOrDefault(file[ServerFolder.Length..])
            : package.Files.GetValueOrDefault(file[PackageFolder.Length..])) > 0);

    public void ToServer(string path, byte[] bytes)
    {
        written.Add($"server/{path}");
        server.Write(InServer(path), bytes);
    }

    public void ToPackage(string path, byte[] bytes, bool isText = false)
    {
        var stored = bytes;
        if (IsBundle(path) && options.BundleKey != 0)
            BlockScrambler.MaskInPlace(stored = [.. bytes], options.BundleKey);
        else if (IsBundle(path) && options.Offset > 0)
            stored = [.. Filler(options.Offset), .. bytes];
        else if (isText && options.TextKey != 0)
            BlockScrambler.MaskInPlace(stored = [.. bytes], options.TextKey);
        var name = StoredName(path, options);
        written.Add(PackageFolder + name);
        package.Write(name, stored);
    }

    public void ToServer(string path, string file)
    {
        written.Add($"server/{path}");
        server.Take(InServer(path), file);
    }

    /// <summary>A file that is there already and still right.</summary>
    public void Keep(string path, bool isInPackage, bool isOnServer)
    {
        if (isInPackage && StoredName(path, options) is var name && written.Add(PackageFolder + name))
            package.Keep(name);
        if (isOnServer && written.Add($"server/{path}"))
            server.Keep(InServer(path));
    }

    /// <summary>A file of this run, as the resource server will hand it out.</summary>
    public byte[] ReadServed(string path) => server.ReadNext(InServer(path));

    /// <summary>Whatever no run has written is not ours, except for archives of another release.</summary>
    public void KeepOthers(string[] earlier)
    {
        var ours = new HashSet<string>(earlier, StringComparer.Ordinal);
        foreach (var (tree, name) in new[] { (package, PackageFolder), (server, ServerFolder) })
            foreach (var file in tree.Files.Keys)
                if (!IsOurs(name + file))
                    tree.Keep(file);

        bool IsOurs(string file) => ours.Contains(file) || written.Contains(file)
            || file.StartsWith(ArchiveFolders, StringComparison.Ordinal);
    }

    /// <summary>Who asks the server in between gets the new files under the number of the old release, and more later.</summary>
    public void Place()
    {
        server.Place();
        package.Place();
    }

    static bool IsBundle(string path) => BundlePlan.NameOf(path) != null;

    static string InServer(string path) => path[(PackageLayout.ResourceRoot.Length + 1)..];

    static byte[] Filler(int size)
    {
        var bytes = new byte[size];
        new Random(size).NextBytes(bytes);
        return bytes;
    }
}
