namespace Kelmo.Packer;

/// <summary>
/// The game's files over the packer's own: what a game does not bring comes from there. Paths are relative, with /.
/// </summary>
internal sealed class SourceFolder
{
    readonly SortedDictionary<string, FileInfo> files = new(StringComparer.Ordinal);

    public SourceFolder(params ReadOnlySpan<string> roots)
    {
        foreach (var root in roots)
            foreach (var file in new DirectoryInfo(root).EnumerateFiles("*", SearchOption.AllDirectories))
                files[Path.GetRelativePath(root, file.FullName).Replace('\\', '/')] = file;
    }

    public IEnumerable<string> Paths => files.Keys;

    public bool Has(string path) => files.ContainsKey(path);

    public FileInfo? Find(string path) => files.GetValueOrDefault(path);
}
