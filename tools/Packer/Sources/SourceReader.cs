using System.Text;

namespace Kelmo.Packer;

/// <summary>
/// Reads files for one output and remembers what it has seen, and what looked wrong: the output is old when it would see
/// something else.
/// </summary>
internal sealed class SourceReader(SourceFolder folder)
{
    const string Missing = "", There = "there";

    readonly SortedDictionary<string, string> read = new(StringComparer.Ordinal);
    readonly HashSet<string> warnings = new(StringComparer.Ordinal);

    public SourceFolder Folder => folder;

    /// <summary>Every file asked for, with its MD5 if the output depends on more than whether it is there.</summary>
    public IReadOnlyDictionary<string, string> Read => read;

    /// <summary>What looks wrong but may be meant.</summary>
    public IEnumerable<string> Warnings => warnings;

    /// <summary>Whether an output that has seen this would see it again.</summary>
    public static bool IsStill(SourceFolder folder, string path, string seen) =>
        seen is Missing or There ? folder.Has(path) == (seen == There) : folder.ContentOf(path) == seen;

    public void Warn(SourceValue place, string message) => Warn(place.Error(message));

    public void Warn(SourceException mistake) => warnings.Add(mistake.Message);

    /// <summary>Of several files with one name, which come in the order in which the game looks at them.</summary>
    public void WarnOfNamesakes(IEnumerable<string> paths, Func<string, string> nameOf)
    {
        foreach (var files in paths.GroupBy(nameOf))
            foreach (var other in files.Skip(1))
                Warn(new SourceException(other, 0, $"{files.First()} has the same name, and is the one that the game takes"));
    }

    public bool Has(string path)
    {
        var isThere = folder.Has(path);
        read.TryAdd(path, isThere ? There : Missing);
        return isThere;
    }

    public bool HasModel(string path) => GltfModel.IsModel(path) && Has(path);

    /// <summary>Many come from systems to which small and capital letters are the same.</summary>
    public string OtherCase(string missing) =>
        folder.Paths.FirstOrDefault(path => path != missing && path.Equals(missing, StringComparison.OrdinalIgnoreCase))
            is { } other ? $", only {other}" : "";

    public byte[] Bytes(string path)
    {
        Require(path);
        (var bytes, read[path]) = folder.Read(path);
        return bytes;
    }

    /// <summary>Of a text, without the mark that some editors put before it.</summary>
    public string[] Lines(string path) =>
        Encoding.UTF8.GetString(Bytes(path)).TrimStart('\uFEFF').ReplaceLineEndings("\n").TrimEnd('\n').Split('\n');

    public SourceValue Json(string path) => JsonFile.Read(path, Bytes(path));

    public GltfModel Model(string path)
    {
        Require(path);
        (var model, read[path]) = folder.Model(path);
        return model;
    }

    void Require(string path)
    {
        if (!Has(path))
            throw new SourceException(path, 0, "there is no such file");
    }
}
