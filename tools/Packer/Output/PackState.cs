using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>What the last run made of which files. Another packer or other options make everything old.</summary>
internal sealed record PackState(string Key, Dictionary<string, PackedFile> Files)
{
    public static PackState Load(string path, string key)
    {
        try
        {
            var state = JsonSerializer.Deserialize<PackState>(File.ReadAllBytes(path))!;
            return state.Key == key ? state : new PackState(key, Old(state.Files));
        }
        catch (Exception exception) when (exception is IOException or JsonException)
        {
            return new PackState(key, []);
        }
    }

    public void Save(string path) => File.WriteAllBytes(path, JsonSerializer.SerializeToUtf8Bytes(this));

    /// <summary>Version numbers go on counting.</summary>
    static Dictionary<string, PackedFile> Old(Dictionary<string, PackedFile> files) =>
        files.ToDictionary(static file => file.Key, static file => file.Value with { Inputs = new() { [""] = "old" } });
}
