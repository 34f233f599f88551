namespace Kelmo.Packer;

/// <summary>
/// The game's files over the packer's own: what a game does not bring comes from there. Paths are relative, with /.
/// Names that begin with a dot belong to other tools.
/// </summary>
internal sealed class SourceFolder
{
    readonly SortedDictionary<string, FileInfo> files = new(StringComparer.Ordinal);

    public SourceFolder(params ReadOnlySpan<string> roots)
    {
        foreach (var root in roots)
            foreach (var file in new DirectoryInfo(root).EnumerateFiles("*", SearchOption.AllDirectories))
                if (Path.GetRelativePath(root, file.FullName).Replace('\\', '/') is var path && !IsHidden(path))
                    files[path] = file;
    }

    public IEnumerable<string> Paths => files.Keys;

    public bool Has(string path) => files.ContainsKey(path);

    public FileInfo? Find(string path) => files.GetValueOrDefault(path);

    static bool IsHidden(string path) => path.StartsWith('.') || path.Contains("/.", StringComparison.Ordinal);
}
