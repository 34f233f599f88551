/*
 * Keeps texts by key in memory and mirrors them to one JSON file. The first access loads the file;
 * later reads and changes touch memory only. Set marks a real change, and Save writes the whole
 * set if that mark is there.
 */
using System.Text.Json;

namespace Kelmo.Engine;

/// <summary>One JSON object of texts in the storage folder, replaced as a whole so that a crash never cuts it.</summary>
internal sealed class PreferenceFile
{
    static readonly JsonSerializerOptions Readable = new() { WriteIndented = true };

    SortedDictionary<string, string>? values;
    bool isChanged;

    public string? Find(string key) => Values.GetValueOrDefault(key);

    public void Set(string key, string? value)
    {
        // An equal value leaves the mark alone and costs no write. Find also loads the file, so
        // values is not null once isChanged is set, which Save relies on.
        if (Find(key) == value)
            return;
        isChanged = true;
        if (value == null)
            Values.Remove(key);
        else
            Values[key] = value;
    }

    /// <summary>Once a frame, so that many changes are one write.</summary>
    public void Save()
    {
        if (!isChanged)
            return;
        // Cleared before the write, so a failing disk is logged once and not every frame. The
        // values stay in memory and go out with the next change.
        isChanged = false;
        try
        {
            var path = FilePath;
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            // Written beside the real file and then moved over it: a crash during the write leaves
            // the old file whole.
            var draft = path + ".new";
            File.WriteAllText(draft, JsonSerializer.Serialize(values, Readable));
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"Preferences are not saved: {exception.Message}", LogKind.Error);
        }
    }

    static string FilePath => Path.Combine(Runtime.Current.Program.Folders.Storage, "preferences.json");

    SortedDictionary<string, string> Values => values ??= Load();

    /// <summary>A damaged file is put aside: the next save would overwrite it.</summary>
    static SortedDictionary<string, string> Load()
    {
        var path = FilePath;
        try
        {
            // A file that holds only the JSON word null deserializes to null, which counts as
            // empty.
            if (File.Exists(path))
                return JsonSerializer.Deserialize<SortedDictionary<string, string>>(new MemoryStream(StoredFile.Read(path))) ?? [];
        }
        catch (JsonException exception)
        {
            EngineLog.Write($"{path} is damaged and starts anew: {exception.Message}", LogKind.Error);
            File.Move(path, path + ".damaged", overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"Preferences cannot be read: {exception.Message}", LogKind.Error);
        }

        return [];
    }
}
