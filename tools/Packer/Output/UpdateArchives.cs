using System.Text;

namespace Kelmo.Packer;

/// <summary>
/// What has changed since earlier releases, in archives: clients fetch a few files a second, however small they are.
/// </summary>
internal static class UpdateArchives
{
    /// <summary>Clients of older releases fetch file by file, and so do all when there is little to fetch.</summary>
    const int Releases = 3;
    const int FewestFiles = 10;

    /// <summary>What an interrupted download costs at most.</summary>
    const long ContentBytes = 16 << 20;

    /// <param name="releases">The highest file version that each release began with.</param>
    /// <param name="last">What the last run has answered.</param>
    /// <returns>Each archive with a digest of what went in: one that would be the same stays.</returns>
    public static Dictionary<string, string> Write(
        OutputFolder output, int release, IReadOnlyDictionary<int, int> releases, IEnumerable<KeyValuePair<string, PackedFile>> files,
        IReadOnlyDictionary<string, string> last)
    {
        var all = files.ToList();
        var archives = new Dictionary<string, string>();
        foreach (var (earlier, newest) in releases.Where(old => old.Key < release).OrderByDescending(static old => old.Key)
            .Take(Releases))
        {
            var changed = all.FindAll(file => file.Value.Version > newest);
            if (changed.Count < FewestFiles)
                continue;
            var folder = PackageLayout.UpdateFolder(earlier);
            foreach (var (number, part) in Parts(changed).Index())
            {
                var path = $"{folder}/{number}.zip";
                archives[path] = Digests.OfBytes(Encoding.UTF8.GetBytes(
                    string.Join('\n', part.Select(static file => $"{file.Key} {file.Value.Md5}"))));
                if (last.GetValueOrDefault(path) == archives[path] && output.HasAll([$"server/{path}"]))
                    output.Keep(path, isInPackage: false, isOnServer: true);
                else
                    output.ToServer(path, Archive.Of(part.Select(file => (file.Key, output.ReadServed(file.Key)))));
            }
        }

        return archives;
    }

    static IEnumerable<List<KeyValuePair<string, PackedFile>>> Parts(List<KeyValuePair<string, PackedFile>> files)
    {
        var (part, size) = (new List<KeyValuePair<string, PackedFile>>(), 0L);
        foreach (var file in files)
        {
            if (part.Count > 0 && size + file.Value.Size > ContentBytes)
            {
                yield return part;
                (part, size) = ([], 0);
            }

            part.Add(file);
            size += file.Value.Size;
        }

        yield return part;
    }
}
