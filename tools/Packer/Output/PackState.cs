using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>What the last run made of which files. Another packer or other options make everything old.</summary>
/// <param name="Written">None in the states of older packers.</param>
internal sealed record PackState(string Key, Dictionary<string, PackedFile> Files, string[]? Written = null)
{
    /// <summary>Lines, each with its file.</summary>
    public Dictionary<string, string> Warnings { get; init; } = [];

    /// <summary>Each release with the highest file version that it began with.</summary>
    public Dictionary<int, int> Releases { get; init; } = [];

    public static PackState Load(string path, string key)
    {
        try
        {
            if (JsonSerializer.Deserialize<PackState>(File.ReadAllBytes(path)) is not { Files: not null } state)
                return new PackState(key, []);
            return state.Key == key ? state : state with { Key = key, Files = Old(state.Files) };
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

    /// <summary>Version numbers go on counting.</summary>
    static Dictionary<string, PackedFile> Old(Dictionary<string, PackedFile> files) =>
        files.ToDictionary(static file => file.Key, static file => file.Value with { Inputs = new() { [""] = "old" } });
}
