using System.Buffers.Text;
using System.Text.Json;

namespace Kelmo;

/// <summary>
/// Tables of files as manifests and update lists hold them: path to priority, MD5, version and size, where numbers may
/// also be texts and members may be missing. Text of another shape raises a <see cref="JsonException"/>.
/// </summary>
internal static class FileTable
{
    static readonly byte[] ByteOrderMark = [0xEF, 0xBB, 0xBF];

    /// <summary>A whole text that is one table.</summary>
    public static Dictionary<string, T> Parse<T>(ReadOnlySpan<byte> json, Func<FileListEntry, T> convert)
    {
        var reader = new Utf8JsonReader(json.StartsWith(ByteOrderMark) ? json[ByteOrderMark.Length..] : json);
        reader.Read();
        var files = Read(ref reader, convert);
        // The reader itself refuses whatever follows the table.
        reader.Read();
        return files;
    }

    /// <summary>
    /// The table that begins at the reader's place. Paths come out normalised; hostile ones are left out.
    /// </summary>
    public static Dictionary<string, T> Read<T>(ref Utf8JsonReader reader, Func<FileListEntry, T> convert)
    {
        var files = new Dictionary<string, T>(StringComparer.Ordinal);
        Expect(ref reader, JsonTokenType.StartObject);
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var path = ClientPaths.NormalizePath(Text(ref reader));
            reader.Read();
            var entry = ReadEntry(ref reader);
            if (PathGuard.StaysInside(path))
                files[path] = convert(entry);
            else
                ClientLog.Warning("A list of files names {0}, which lies outside the storage folder.", path);
        }

        return files;
    }

    static FileListEntry ReadEntry(ref Utf8JsonReader reader)
    {
        Expect(ref reader, JsonTokenType.StartObject);
        var entry = new FileListEntry();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            if (Next(ref reader, "priority"u8))
                entry.priority = Number(ref reader);
            else if (Next(ref reader, "md5"u8))
                entry.md5 = reader.TokenType == JsonTokenType.String ? Text(ref reader) : "";
            else if (Next(ref reader, "version"u8))
                entry.version = Number(ref reader);
            else if (Next(ref reader, "size"u8))
                entry.size = Math.Max(Number(ref reader), 0);
            else
                reader.Read();
            reader.Skip();
        }

        return entry;
    }

    static string Text(ref Utf8JsonReader reader)
    {
        try
        {
            return reader.GetString()!;
        }
        catch (InvalidOperationException exception)
        {
            throw new JsonException("A list of files holds bytes that are no text.", exception);
        }
    }

    /// <summary>Goes on to the member's value when it bears the name.</summary>
    static bool Next(ref Utf8JsonReader reader, ReadOnlySpan<byte> name) =>
        reader.ValueTextEquals(name) && reader.Read();

    /// <summary>0 for what is no number.</summary>
    static int Number(ref Utf8JsonReader reader) =>
        reader.TokenType is JsonTokenType.Number or JsonTokenType.String
        && Utf8Parser.TryParse(reader.ValueSpan, out int value, out var length) && length == reader.ValueSpan.Length
            ? value
            : 0;

    static void Expect(ref Utf8JsonReader reader, JsonTokenType type)
    {
        if (reader.TokenType != type)
            throw new JsonException($"A list of files holds {reader.TokenType} where {type} should be.");
    }
}
