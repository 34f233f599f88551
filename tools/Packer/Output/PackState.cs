using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>What the last run made of which files. Another packer or other options make everything old.</summary>
/// <param name="Written">From the output folder on. None in the states of older packers.</param>
internal sealed record PackState(string Key, Dictionary<string, PackedFile> Files, string[]? Written = null)
{
    /// <summary>What the game's files held.</summary>
    public Dictionary<string, SourceFile> Sources { get; init; } = [];

    /// <summary>Of everything that lies in the output; none when a run has ended before all was in its place.</summary>
    public string Contents { get; init; } = "";

    /// <summary>Each release with the highest file version that it began with.</summary>
    public Dictionary<int, int> Releases { get; init; } = [];

    /// <summary>Update archives by their paths, with the MD5 of what was to go in.</summary>
    public Dictionary<string, string> Archives { get; init; } = [];

    public static PackState Load(string path, string key)
    {
        try
        {
            if (JsonSerializer.Deserialize<PackState>(File.ReadAllBytes(path)) is not { Files: not null } state)
                return new PackState(key, []);
            return state.Key == key ? state : state with { Key = key, Contents = "", Files = Outdated(state.Files, static _ => true) };
        }
        catch (Exception exception) when (exception is IOException or JsonException)
        {
            return new PackState(key, []);
        }
    }

    /// <summary>At once or not at all: version numbers must not begin anew.</summary>
    public void Save(string path)
    {
        File.WriteAllBytes(path + ".new", JsonSerializer.SerializeToUtf8Bytes(this));
        File.Move(path + ".new", path, overwrite: true);
    }

    /// <summary>Before the files come into their places: who finds this knows which of them may be missing there.</summary>
    public PackState Unplaced(Predicate<string> isNew, string[] earlier) => this with
    {
        Contents = "",
        Files = Outdated(Files, isNew),
        Written = [.. Written!.Union(earlier)],
        Archives = [],
    };

    static Dictionary<string, PackedFile> Outdated(Dictionary<string, PackedFile> files, Predicate<string> isOld) =>
        files.ToDictionary(static file => file.Key, file => isOld(file.Key) ? file.Value.Outdated() : file.Value);
}
