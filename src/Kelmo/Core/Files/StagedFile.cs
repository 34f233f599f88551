using System.Collections.Concurrent;

namespace Kelmo;

/// <summary>
/// Writes a file beside its place and moves it there when it is complete, so that a killed run leaves no half file, and
/// readers find the old one or the new one. A second writer of the same file gets an <see cref="IOException"/>.
/// </summary>
internal sealed class StagedFile : IDisposable
{
    const string Suffix = ".part";

    // An open file's lock would keep readers away for a moment after the move.
    static readonly ConcurrentDictionary<string, StagedFile> Writers = new();

    readonly string path;
    bool isFinished;

    /// <param name="length">Reserved on the disk from the start: without room for it there is an <see cref="IOException"/>.</param>
    public StagedFile(string path, long length = 0)
    {
        this.path = path;
        bool isFirst;
        lock (Writers)
            isFirst = Writers.TryAdd(path, this);
        if (!isFirst)
            throw new IOException($"{path} is being written already.");
        try
        {
            ClearWay(path);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            Stream = new FileStream(path + Suffix, new FileStreamOptions
            {
                Mode = FileMode.Create, Access = FileAccess.Write, BufferSize = 0, PreallocationSize = length,
            });
        }
        catch
        {
            Writers.TryRemove(path, out _);
            throw;
        }
    }

    public FileStream Stream { get; }

    /// <summary>Deletes what killed runs have left below a folder. Files that are being written stay.</summary>
    public static void DeleteLeftOvers(string folder)
    {
        foreach (var part in Directory.EnumerateFiles(folder, "*" + Suffix, SearchOption.AllDirectories))
        {
            // Nobody begins to write it meanwhile.
            lock (Writers)
                if (!Writers.ContainsKey(part[..^Suffix.Length]))
                    File.Delete(part);
        }
    }

    public void Finish()
    {
        // Else what was reserved beyond the end stays so.
        Stream.SetLength(Stream.Length);
        Stream.Dispose();
        File.Move(path + Suffix, path, overwrite: true);
        isFinished = true;
    }

    /// <summary>
    /// Below the resource root lie the client's own files: scripts that put a folder in the place of one, or a file in the
    /// place of a folder, would keep the game from ever starting again.
    /// </summary>
    static void ClearWay(string path)
    {
        var root = ClientPaths.PersistentPath(PackageLayout.ResourceRoot);
        if (!path.StartsWith(root + '/', StringComparison.Ordinal))
            return;
        foreach (var file in (ReadOnlySpan<string>)[path, path + Suffix])
            if (Directory.Exists(file))
                Directory.Delete(file, recursive: true);
        for (var folder = Path.GetDirectoryName(path)!; folder.Length >= root.Length; folder = Path.GetDirectoryName(folder)!)
            if (File.Exists(folder))
                File.Delete(folder);
    }

    public void Dispose()
    {
        Stream.Dispose();
        try
        {
            if (!isFinished)
                File.Delete(path + Suffix);
        }
        finally
        {
            Writers.TryRemove(path, out _);
        }
    }
}
