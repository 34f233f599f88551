using System.Text.Json;

namespace Kelmo.Packer;

/// <summary>JSON with comments and trailing commas, as people write it by hand.</summary>
internal ref struct JsonFile
{
    readonly string file;
    readonly ReadOnlySpan<byte> text;
    Utf8JsonReader reader;
    int line = 1;
    int counted;

    JsonFile(string file, ReadOnlySpan<byte> text)
    {
        this.file = file;
        this.text = text.StartsWith("\uFEFF"u8) ? text[3..] : text;
        reader = new Utf8JsonReader(this.text,
            new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
    }

    public static SourceValue Read(string file, ReadOnlySpan<byte> text)
    {
        try
        {
            if (text.Trim(" \t\r\n"u8).IsEmpty)
                throw new SourceException(file, 0, "the file is empty");
            var json = new JsonFile(file, text);
            json.reader.Read();
            var value = json.Value();
            json.reader.Read();
            return value;
        }
        catch (JsonException exception)
        {
            throw new SourceException(file, (int)(exception.LineNumber ?? 0) + 1,
                exception.Message.Split(" LineNumber:")[0]);
        }
        catch (InvalidOperationException)
        {
            throw new SourceException(file, 0, "a text is no valid UTF-8");
        }
    }

    SourceValue Value(string? key = null)
    {
        var place = new SourceValue(file, Line()) { Key = key };
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var members = new List<(string, SourceValue)>();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    var name = reader.GetString()!;
                    if (members.Exists(member => member.Item1 == name))
                        throw new SourceException(file, Line(), $"\"{name}\" is there twice");
                    reader.Read();
                    members.Add((name, Value(name)));
                }

                return place with { Members = members };
            case JsonTokenType.StartArray:
                var items = new List<SourceValue>();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    items.Add(Value(key));
                return place with { Items = items };
            case JsonTokenType.Number:
                return place with { Plain = reader.TryGetInt64(out var whole) ? (object)whole : reader.GetDouble() };
            case JsonTokenType.String:
                return place with { Plain = reader.GetString() };
            case JsonTokenType.True or JsonTokenType.False:
                return place with { Plain = reader.GetBoolean() };
            default:
                return place;
        }
    }

    int Line()
    {
        line += text[counted..(int)reader.TokenStartIndex].Count((byte)'\n');
        counted = (int)reader.TokenStartIndex;
        return line;
    }
}
