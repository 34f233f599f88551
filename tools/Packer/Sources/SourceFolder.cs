using System.Collections.Concurrent;

namespace Kelmo.Packer;

/// <summary>
/// The game's files over the packer's own: what a game does not bring comes from there. Paths are relative, with /.
/// Names that begin with a dot belong to other tools, and .md files are notes.
/// </summary>
internal sealed class SourceFolder
{
    readonly SortedDictionary<string, (string File, string Stamp)> files = new(StringComparer.Ordinal);
    readonly ConcurrentDictionary<string, SourceFile> contents = new(StringComparer.Ordinal);
    readonly ConcurrentDictionary<string, Lazy<(GltfModel, string)>> models = new(StringComparer.Ordinal);

    public SourceFolder(params ReadOnlySpan<string> roots)
    {
        foreach (var root in roots)
        {
            var own = new Dictionary<string, (string File, string Stamp)>();
            foreach (var file in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
            {
                var path = file[root.Length..].TrimStart('/');
                if (IsHidden(path))
                    continue;
                if (FileStamp.Of(file) is { } stamp)
                    own[path] = (file, stamp);
                else
                    Odd.Add(path);
            }

            // A game's own font is the one that players see, whatever kind of file the packer's is.
            var names = own.Keys.Select(BundlePlan.WithoutExtension).ToHashSet();
            foreach (var path in files.Keys.Where(BundlePlan.IsSearched).ToList())
                if (names.Contains(BundlePlan.WithoutExtension(path)))
                    files.Remove(path);
            foreach (var (path, file) in own)
                files[path] = file;
        }
    }

    public IEnumerable<string> Paths => files.Keys;

    /// <summary>Pipes and the like, which are left out.</summary>
    public List<string> Odd { get; } = [];

    /// <summary>What is known of the files by now, for the next run.</summary>
    public Dictionary<string, SourceFile> Contents => new(contents);

    /// <summary>What the last run knew. Files that still bear its stamps need not be read.</summary>
    public void Recall(Dictionary<string, SourceFile> earlier)
    {
        foreach (var (path, file) in earlier)
            if (files.TryGetValue(path, out var present) && present.Stamp == file.Stamp)
                contents[path] = file;
    }

    /// <summary>Whether nothing is known but what the last run knew.</summary>
    public bool IsKnown(Dictionary<string, SourceFile> earlier) => contents.Count == earlier.Count
        && contents.All(file => earlier.GetValueOrDefault(file.Key) == file.Value);

    public bool Has(string path) => files.ContainsKey(path);

    /// <summary>The MD5 of a file; null when there is none.</summary>
    public string? ContentOf(string path) =>
        contents.TryGetValue(path, out var known) ? known.Md5 : Has(path) ? Read(path).Md5 : null;

    /// <summary>A file that is there, with the MD5 of just these bytes, whatever happens to it meanwhile.</summary>
    public (byte[] Bytes, string Md5) Read(string path)
    {
        var (file, stamp) = files[path];
        var bytes = File.ReadAllBytes(file);
        var md5 = Digests.OfBytes(bytes);
        contents[path] = new SourceFile(stamp, md5);
        return (bytes, md5);
    }

    /// <summary>Many outputs look into the same models.</summary>
    public (GltfModel Model, string Md5) Model(string path) => models.GetOrAdd(path, _ => new(() =>
    {
        var (bytes, md5) = Read(path);
        return (GltfModel.Read(path, bytes), md5);
    })).Value;

    static bool IsHidden(string path) => path.StartsWith('.') || path.Contains("/.", StringComparison.Ordinal)
        || path.EndsWith(".md", StringComparison.Ordinal);
}
