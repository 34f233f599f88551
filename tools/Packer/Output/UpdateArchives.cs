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
    public static void Write(
        OutputFolder output, int release, IReadOnlyDictionary<int, int> releases, IEnumerable<KeyValuePair<string, PackedFile>> files)
    {
        var all = files.ToList();
        foreach (var (earlier, newest) in releases.Where(old => old.Key < release).OrderByDescending(static old => old.Key)
            .Take(Releases))
        {
            var changed = all.FindAll(file => file.Value.Version > newest);
            if (changed.Count < FewestFiles)
                continue;
            var folder = PackageLayout.UpdateFolder(earlier);
            foreach (var (number, part) in Parts(changed).Index())
                output.ToServer($"{folder}/{number}.zip", Archive.Of(
                    part.Select(path => (path, File.ReadAllBytes(Path.Combine(output.Server, path))))));
        }
    }

    static IEnumerable<List<string>> Parts(List<KeyValuePair<string, PackedFile>> files)
    {
        var (part, size) = (new List<string>(), 0L);
        foreach (var (path, file) in files)
        {
            if (part.Count > 0 && size + file.Size > ContentBytes)
            {
                yield return part;
                (part, size) = ([], 0);
            }

            part.Add(path);
            size += file.Size;
        }

        yield return part;
    }
}
