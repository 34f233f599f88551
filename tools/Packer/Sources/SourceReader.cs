namespace Kelmo.Packer;

/// <summary>Reads files for one output and remembers which: the output is old when one of them changes.</summary>
internal sealed class SourceReader(SourceFolder folder)
{
    readonly SortedDictionary<string, string> read = new(StringComparer.Ordinal);

    public SourceFolder Folder => folder;

    /// <summary>Path and stamp of every file asked for, also of those that are not there.</summary>
    public IReadOnlyDictionary<string, string> Read => read;

    public static string Stamp(FileInfo? file) => file == null ? "" : $"{file.Length} {file.LastWriteTimeUtc.Ticks}";

    public bool Has(string path)
    {
        read[path] = Stamp(folder.Find(path));
        return folder.Has(path);
    }

    public byte[] Bytes(string path)
    {
        if (!Has(path))
            throw new SourceException(path, 0, "there is no such file");
        return File.ReadAllBytes(folder.Find(path)!.FullName);
    }

    public SourceValue Json(string path) => JsonFile.Read(path, Bytes(path));
}
