using System.Collections.Concurrent;
using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kelmo.Server;

/// <summary>
/// The files that the resource server hands out, as answers list them. Digests and lists are made once: when a release is new,
/// a whole crowd asks for them.
/// </summary>
internal sealed class ReleaseFiles(string folder)
{
    readonly ConcurrentDictionary<string, (long Length, DateTime Time, string Md5)> digests = [];
    readonly Dictionary<int, byte[]> lists = [];
    (string Path, JsonNode Facts, int Priority)[] files = [];
    string? listed;

    /// <summary>The archive of the whole list; null when there is none. Any thread may ask.</summary>
    public (string Md5, long Size)? Manifest =>
        new FileInfo(folder + VersionAnswer.ManifestPath) is { Exists: true } file ? (DigestOf(file), file.Length) : null;

    /// <summary>All up to a resource level.</summary>
    public byte[] List(int level)
    {
        if (Manifest?.Md5 is var present && listed != present)
        {
            files = present == null ? [] : ReadManifest();
            listed = present;
            lists.Clear();
        }

        // Clients may name any level, but there are only a few lists.
        var count = files.Count(file => file.Priority <= level);
        if (!lists.TryGetValue(count, out var list))
            lists.Add(count, list = Write(FileListKind.NormalFile, files.Where(file => file.Priority <= level)
                .Select(static file => (file.Path, file.Facts))));
        return list;
    }

    /// <summary>The archives of what has changed since a release; null when there are none.</summary>
    public byte[]? ListArchives(int release, int version)
    {
        var archives = new DirectoryInfo(Path.Combine(folder, PackageLayout.UpdateFolder(release)));
        return archives.Exists && archives.GetFiles() is { Length: > 0 } parts
            ? Write(FileListKind.ZipFile, parts.Select(part => ($"/{PackageLayout.UpdateFolder(release)}/{part.Name}", Facts(part))))
            : null;

        JsonNode Facts(FileInfo part) => new JsonObject
        {
            ["priority"] = (int)ResourceLevel.RLT_BASE,
            ["md5"] = DigestOf(part),
            ["version"] = version,
            ["size"] = part.Length,
        };
    }

    public static byte[] Write(FileListKind kind, IEnumerable<(string Path, JsonNode Facts)> files)
    {
        var (list, size) = (new JsonObject(), 0L);
        foreach (var (path, facts) in files)
        {
            list.Add(path, facts.DeepClone());
            size += (long)facts["size"]!;
        }

        return JsonSerializer.SerializeToUtf8Bytes(new JsonObject { ["list"] = list, ["size"] = size, ["file_type"] = (int)kind });
    }

    (string Path, JsonNode Facts, int Priority)[] ReadManifest()
    {
        using var zip = ZipFile.OpenRead(folder + VersionAnswer.ManifestPath);
        using var manifest = zip.Entries[0].Open();
        return [.. JsonNode.Parse(manifest)!.AsObject().Select(static file => (file.Key, file.Value!, (int)file.Value!["priority"]!))];
    }

    string DigestOf(FileInfo file)
    {
        if (!digests.TryGetValue(file.FullName, out var known) || known.Length != file.Length || known.Time != file.LastWriteTimeUtc)
            digests[file.FullName] = known = (file.Length, file.LastWriteTimeUtc, Digests.OfFile(file.FullName));
        return known.Md5;
    }
}
