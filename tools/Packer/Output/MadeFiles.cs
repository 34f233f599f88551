using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>
/// What was made and has not come into the output yet, as the resource server will hand it out. A run that fails or is
/// killed leaves it to the next one.
/// </summary>
internal sealed class MadeFiles : IDisposable
{
    readonly string folder, key;
    readonly Dictionary<string, PackedFile> earlier = new(StringComparer.Ordinal);
    readonly Lock gate = new();
    StreamWriter? list;

    /// <param name="key">Of the packer: another one makes other files.</param>
    public MadeFiles(string folder, string key)
    {
        (this.folder, this.key) = (folder, key);
        if (File.Exists(ListFile) && File.ReadAllLines(ListFile) is [var first, .. var lines] && first == key)
            Array.ForEach(lines, Recall);
    }

    string ListFile => Path.Combine(folder, "list");

    public PackedFile? Find(string path) => earlier.GetValueOrDefault(path);

    /// <summary>Named by what is in it: no list ever names half a file, or another one.</summary>
    public string PlaceOf(PackedFile file) => Path.Combine(folder, file.Md5);

    public void Add(string path, PackedFile file, byte[] bytes)
    {
        lock (gate)
            list ??= Begin();
        var half = $"{PlaceOf(file)}.{Environment.CurrentManagedThreadId}";
        File.WriteAllBytes(half, bytes);
        File.Move(half, PlaceOf(file), overwrite: true);
        lock (gate)
            Note(path, file);
    }

    /// <summary>The output has them now.</summary>
    public void Remove()
    {
        Dispose();
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
    }

    public void Dispose() => list?.Dispose();

    StreamWriter Begin()
    {
        Directory.CreateDirectory(folder);
        foreach (var file in Directory.GetFiles(folder).Except(earlier.Values.Select(PlaceOf)))
            File.Delete(file);
        list = new StreamWriter(ListFile) { AutoFlush = true };
        list.WriteLine(key);
        foreach (var (path, file) in earlier)
            Note(path, file);
        return list;
    }

    void Note(string path, PackedFile file) => list!.WriteLine(JsonSerializer.Serialize(KeyValuePair.Create(path, file)));

    void Recall(string line)
    {
        try
        {
            var (path, file) = JsonSerializer.Deserialize<KeyValuePair<string, PackedFile>>(line);
            if (new FileInfo(PlaceOf(file)) is { Exists: true } made && made.Length == file.Size)
                earlier[path] = file;
        }
        catch (JsonException)
        {
            // The run was killed while it wrote this line.
        }
    }
}
