using System.Numerics;
using System.Text.Json;

namespace Kelmo.Server;

/// <summary>world.json of a game: its scenes, who lives there, and what leads from one to the other.</summary>
public sealed record WorldFile(string FirstScene, Dictionary<string, SceneEntry> Scenes)
{
    static readonly JsonSerializerOptions Options =
        new(JsonSerializerDefaults.Web) { ReadCommentHandling = JsonCommentHandling.Skip };

    /// <summary>Null for a game without one: it has no rules here.</summary>
    public static WorldFile? Read(string path) =>
        File.Exists(path) ? JsonSerializer.Deserialize<WorldFile>(File.ReadAllText(path), Options) : null;
}

/// <param name="Start">Where players arrive, as x and z: a metre to the east and north of it is free.</param>
public sealed record SceneEntry(float[] Start, Resident[] Residents, Gate[] Gates);

/// <param name="Range">How far from home it strolls.</param>
/// <param name="Health">0 for a villager, whom nobody can hurt.</param>
public sealed record Resident(string Model, string Name, float X, float Z, float Range, int Health);

/// <summary>Who comes close arrives at the start of another scene.</summary>
public sealed record Gate(float X, float Z, string Scene)
{
    const float Width = 2;

    public bool Holds(Vector2 place) => Vector2.Distance(place, new Vector2(X, Z)) < Width;
}
