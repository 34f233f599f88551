using System.Text.Json;

namespace Kelmo.Engine;

/// <summary>
/// Named groups of sounds, one below the other, and their volumes in decibels, which can be set by name.
/// </summary>
public sealed class AudioMixer : EngineObject
{
    readonly Dictionary<string, float> parameters = new(StringComparer.Ordinal);
    readonly List<AudioMixerGroup> groups = [];

    /// <summary>
    /// From a text like <c>[{ "name": "Music", "parent": "Master", "volume": "MUSIC_VOLUME" }]</c>: parents come first,
    /// the volume is the name of its parameter, and <c>"level"</c> gives its value at the start.
    /// </summary>
    public static AudioMixer Parse(string json)
    {
        var mixer = new AudioMixer();
        try
        {
            using var text = JsonDocument.Parse(json);
            foreach (var item in text.RootElement.EnumerateArray())
                mixer.Add(item);
        }
        catch (Exception exception) when (
            exception is JsonException or InvalidOperationException or KeyNotFoundException)
        {
            throw new AssetFormatException($"the mixer cannot be read: {exception.Message}");
        }

        return mixer;
    }

    /// <summary>Groups whose path, like <c>Master/Music</c>, holds the text. An empty one finds all.</summary>
    public AudioMixerGroup[] FindGroups(string path) =>
        [.. groups.Where(group => group.Path.Contains(path, StringComparison.Ordinal))];

    /// <summary>False for a name that the mixer does not have.</summary>
    public bool SetFloat(string name, float decibels)
    {
        if (!parameters.ContainsKey(name) || float.IsNaN(decibels))
            return false;
        parameters[name] = decibels;
        return true;
    }

    public bool GetFloat(string name, out float decibels) => parameters.TryGetValue(name, out decibels);

    void Add(JsonElement item)
    {
        var parent = item.TryGetProperty("parent", out var above)
            ? groups.Find(group => group.Name == above.GetString())
                ?? throw new AssetFormatException($"there is no group {above.GetString()} above")
            : null;
        var volume = item.TryGetProperty("volume", out var parameter) ? parameter.GetString() : null;
        if (volume != null)
            parameters[volume] = item.TryGetProperty("level", out var level) ? level.GetSingle() : 0;
        groups.Add(new AudioMixerGroup(this, parent, volume) { Name = item.GetProperty("name").GetString()! });
    }
}
