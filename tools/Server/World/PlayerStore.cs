using System.Text.Json;

namespace Kelmo.Server;

internal sealed record SavedPlayer(
    string Scene, float X, float Z, int Health, bool IsRiding, SortedDictionary<string, int> Bag, int Task = 0,
    int? TaskDone = null);

/// <summary>
/// Players by their names, in one file that is replaced as a whole: a server that is killed loses no older state.
/// </summary>
internal sealed class PlayerStore
{
    readonly string path;
    readonly Dictionary<string, SavedPlayer> players;

    public PlayerStore(string path)
    {
        this.path = path;
        try
        {
            players = File.Exists(path)
                ? JsonSerializer.Deserialize<Dictionary<string, SavedPlayer>>(File.ReadAllText(path)) ?? []
                : [];
        }
        catch (JsonException exception)
        {
            throw new InvalidDataException(
                $"The saved players cannot be read: mend or delete {path}. {exception.Message}", exception);
        }
    }

    public SavedPlayer? Find(string name) => players.GetValueOrDefault(name);

    public void Put(IEnumerable<Player> changed)
    {
        foreach (var player in changed)
            players[player.Name] = player.Save();
        var next = path + ".new";
        try
        {
            File.WriteAllText(next, JsonSerializer.Serialize(players));
            File.Move(next, path, overwrite: true);
        }
        catch (IOException exception)
        {
            // The game goes on; the next save may have room.
            Console.Error.WriteLine($"The players could not be saved: {exception.Message}");
        }
    }
}
