using System.Numerics;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Kelmo.Server;

/// <summary>world.json of a game: its scenes, who lives there, and what leads from one to the other.</summary>
public sealed record WorldFile(
    string FirstScene, Dictionary<string, SceneEntry> Scenes, WorldTask[]? Tasks = null, Finds? Finds = null)
{
    public const int LongestName = 32, LongestSpeech = 240, LongestTitle = 96, LongestSign = 48;

    /// <summary>Of models, scenes and items.</summary>
    public const int LongestKey = 16;

    static readonly JsonSerializerOptions Options = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    /// <summary>
    /// Null for a game without one: it has no rules here. A mistake in it raises an <see cref="InvalidDataException"/>.
    /// </summary>
    public static WorldFile? Read(string path)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            var text = File.ReadAllText(path);
            var world = JsonSerializer.Deserialize<WorldFile>(text, Options) ?? throw new JsonException("it is empty");
            var unread = Unread(JsonSerializer.Deserialize<JsonElement>(text, Options), typeof(WorldFile), "")
                .ToLookup(static word => (word.Owner, word.Name), static word => word.Place);
            world.Check();
            foreach (var alike in unread)
                Console.Error.WriteLine($"{Path.GetFileName(path)}: the server does not read {alike.First()}"
                    + (alike.Count() > 1 ? $" and {alike.Count() - 1} more like it" : ""));
            return world;
        }
        catch (JsonException exception)
        {
            var line = exception.LineNumber is { } number ? $"({number + 1})" : "";
            var place = exception.Path?.TrimStart('$', '.') is { Length: > 0 } inside ? inside : "it";
            var reason = exception.Message.StartsWith("The JSON value could not", StringComparison.Ordinal)
                ? $"{place} has a value of the wrong kind or size"
                : exception.Message.StartsWith("The constructor parameter", StringComparison.Ordinal) ? $"{place} is null"
                : exception.Message.Split("missing required properties including: ") is [_, var words] ? $"{place} has no {words}"
                : exception.Message.Split(" Path: ")[0].Split(" LineNumber:")[0];
            throw new InvalidDataException($"{Path.GetFileName(path)}{line}: {reason}", exception);
        }
    }

    /// <summary>
    /// Words that are misspelt, or that only the game's scripts know. It stops at what the serializer lets through: a null in
    /// a list, a number that becomes infinite.
    /// </summary>
    static IEnumerable<(Type Owner, string Name, string Place)> Unread(JsonElement written, Type type, string place)
    {
        var kind = Options.GetTypeInfo(type);
        return written.ValueKind switch
        {
            JsonValueKind.Array => written.EnumerateArray().SelectMany((item, i) => item.ValueKind == JsonValueKind.Null
                ? throw new JsonException($"{place}[{i}] is null")
                : Unread(item, kind.ElementType!, $"{place}[{i}]")),
            JsonValueKind.Object => written.EnumerateObject().SelectMany(word =>
            {
                var inside = place.Length == 0 ? word.Name : $"{place}.{word.Name}";
                return TypeOf(word.Name) is { } known ? Unread(word.Value, known, inside) : [(type, word.Name, inside)];
            }),
            JsonValueKind.Number when float.IsInfinity(written.GetSingle()) => throw new JsonException($"{place} is too large"),
            _ => [],
        };

        Type? TypeOf(string name) => kind.Kind == JsonTypeInfoKind.Dictionary
            ? kind.ElementType
            : kind.Properties.FirstOrDefault(read => read.Name.Equals(name, StringComparison.OrdinalIgnoreCase))?.PropertyType;
    }

    void Check()
    {
        CheckScene("\"firstScene\"", FirstScene);
        foreach (var (name, scene) in Scenes)
        {
            CheckLength(name, LongestKey);
            if (scene is not { Start.Length: 2 })
                throw new JsonException($"the scene {name} needs a \"start\" of two numbers");
            foreach (var gate in scene.Gates)
            {
                CheckScene($"a gate of {name}", gate.Scene);
                CheckLength(gate.Sign, LongestSign);
            }

            foreach (var resident in scene.Residents)
            {
                CheckLength(resident.Model, LongestKey);
                CheckLength(resident.Name, LongestName);
                CheckLength(resident.Says, LongestSpeech);
            }
        }

        foreach (var task in Tasks ?? [])
        {
            CheckScene($"the task \"{task.Title}\"", task.Scene);
            CheckLength(task.Title, LongestTitle);
            CheckLength(task.Ask, LongestSpeech);
            CheckLength(task.Thanks, LongestSpeech);
            foreach (var item in task.Reward.Keys)
                CheckLength(item, LongestKey);
        }

        foreach (var find in Finds?.All ?? [])
            CheckLength(find, LongestKey);
    }

    /// <summary>Messages have no room for more.</summary>
    static void CheckLength(string? text, int longest)
    {
        if (text != null && Encoding.UTF8.GetByteCount(text) > longest)
            throw new JsonException($"\"{text}\" is longer than {longest} bytes");
    }

    void CheckScene(string owner, string name)
    {
        if (!Scenes.ContainsKey(name))
            throw new JsonException($"{owner} names no scene of this file: \"{name}\"");
    }
}

/// <summary>What those who are beaten leave behind besides money: each thing in each colour.</summary>
public sealed record Finds(string[] Things, string[] Colours)
{
    public IEnumerable<string> All => from thing in Things from colour in Colours select $"{thing}_{colour}";

    /// <summary>One that is not in the bag yet; null when the collection is whole.</summary>
    public string? Next(IReadOnlyDictionary<string, int> bag)
    {
        var missing = All.Where(find => !bag.ContainsKey(find)).ToList();
        return missing.Count == 0 ? null : missing[Random.Shared.Next(missing.Count)];
    }
}

/// <param name="Start">Where players arrive, as x and z: a metre to the east and north of it is free.</param>
public sealed record SceneEntry(float[] Start, Resident[] Residents, Gate[] Gates);

/// <param name="Range">How far from home it strolls.</param>
/// <param name="Health">0 for a villager, whom nobody can hurt.</param>
/// <param name="Says">What a villager answers who has no task to give.</param>
public sealed record Resident(
    string Model, string Name, float X = 0, float Z = 0, float Range = 0, ushort Health = 0, string? Says = null);

/// <summary>Who comes close arrives at the start of another scene.</summary>
/// <param name="Sign">What stands written over it.</param>
public sealed record Gate(string Scene, float X = 0, float Z = 0, string? Sign = null)
{
    const float Width = 2;

    public bool Holds(Vector2 place) => Vector2.Distance(place, new Vector2(X, Z)) < Width;
}
