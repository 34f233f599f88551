using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Kelmo;

/// <summary>Files to download. The fields bear the names that they have in JSON.</summary>
public sealed class FileList
{
    static readonly JsonWriterOptions Relaxed = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>By normalised path.</summary>
    public Dictionary<string, FileListEntry> list = new(StringComparer.Ordinal);

    /// <summary>Bytes of all files.</summary>
    public long size;

    public FileListKind file_type;

    public FileList()
    {
    }

    /// <summary>Another list of the same entries.</summary>
    public FileList(FileList source)
    {
        list = new(source.list, StringComparer.Ordinal);
        size = source.size;
        file_type = source.file_type;
    }

    /// <summary>
    /// Text of the wrong shape raises a <see cref="JsonException"/>. The size is added up again: the one in the text
    /// may have passed the range of the number that an older client kept it in.
    /// </summary>
    public static FileList Parse(ReadOnlySpan<byte> json)
    {
        var files = new FileList();
        var reader = new Utf8JsonReader(json);
        reader.Read();
        if (reader.TokenType != JsonTokenType.StartObject)
            throw new JsonException("A list of files is an object.");
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var isList = reader.ValueTextEquals("list"u8);
            var isKind = reader.ValueTextEquals("file_type"u8);
            reader.Read();
            if (isList)
                files.list = FileTable.Read(ref reader, static entry => entry);
            else if (isKind && reader.TokenType == JsonTokenType.Number && reader.TryGetInt32(out var kind))
                files.file_type = (FileListKind)kind;
            else
                reader.Skip();
        }

        reader.Read();
        files.size = files.list.Values.Sum(static entry => (long)entry.size);
        return files;
    }

    /// <summary>False when the path is there already; its entry stays.</summary>
    public bool Add(string path, FileListEntry entry)
    {
        if (!list.TryAdd(path, entry))
            return false;
        size += entry.size;
        return true;
    }

    public bool Remove(string path)
    {
        if (!list.Remove(path, out var entry))
            return false;
        size -= entry.size;
        return true;
    }

    public byte[] ToJson()
    {
        var text = new ArrayBufferWriter<byte>(list.Count * 128 + 64);
        using (var writer = new Utf8JsonWriter(text, Relaxed))
        {
            writer.WriteStartObject();
            writer.WriteStartObject("list"u8);
            foreach (var (path, entry) in list)
            {
                writer.WriteStartObject(path);
                writer.WriteNumber("priority"u8, entry.priority);
                writer.WriteString("md5"u8, entry.md5);
                writer.WriteNumber("version"u8, entry.version);
                writer.WriteNumber("size"u8, entry.size);
                writer.WriteEndObject();
            }

            writer.WriteEndObject();
            writer.WriteNumber("size"u8, size);
            writer.WriteNumber("file_type"u8, (int)file_type);
            writer.WriteEndObject();
        }

        return text.WrittenSpan.ToArray();
    }
}
