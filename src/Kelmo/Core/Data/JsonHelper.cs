using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Kelmo;

/// <summary>
/// JSON to objects and back, by public fields and properties. Text that does not fit raises a
/// <see cref="JsonException"/>.
/// </summary>
public static class JsonHelper
{
    static readonly JsonDocumentOptions Strict = new() { AllowDuplicateProperties = false };

    static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new TextConverter() },
    };

    /// <summary>True only for an object that has the key.</summary>
    public static bool HasKey(JsonNode? value, string key) => value is JsonObject members && members.ContainsKey(key);

    public static string ToJson(object? value) => JsonSerializer.Serialize(value, Options);

    public static JsonNode? ToData(string text) => JsonNode.Parse(text, documentOptions: Strict);

    /// <summary>Numbers fill text members too.</summary>
    public static T ToObject<T>(string text) =>
        JsonSerializer.Deserialize<T>(text, Options) ?? throw new JsonException("The text holds no value.");

    public static T ToObjectFromReader<T>(TextReader reader) => ToObject<T>(reader.ReadToEnd());

    sealed class TextConverter : JsonConverter<string>
    {
        public override string? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.Number
                ? JsonElement.ParseValue(ref reader).GetRawText()
                : reader.GetString();

        public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) =>
            writer.WriteStringValue(value);
    }
}
