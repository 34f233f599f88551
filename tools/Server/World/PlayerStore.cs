using System.Text.Json;

namespace Kelmo.Server;

/// <summary>
/// Players by their names, in one file that is replaced as a whole: a server that is killed loses no older state. The file
/// follows beside the game, which never waits for it.
/// </summary>
internal sealed class PlayerStore : IDisposable
{
    readonly string path;
    readonly Dictionary<string, SavedPlayer> players;
    readonly AutoResetEvent hasNews = new(false);
    readonly Thread writer;
    volatile bool isEnding;
    bool isBehind;
    byte[] written = [];
    string? trouble;

    public PlayerStore(string path)
    {
        this.path = path;
        try
        {
            players = File.Exists(path)
                ? JsonSerializer.Deserialize<Dictionary<string, SavedPlayer>>(File.ReadAllText(path)) ?? []
                : [];
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException)
        {
            throw new InvalidDataException(
                $"The saved players cannot be read: mend or delete {path}. {exception.Message}", exception);
        }

        writer = new Thread(Follow) { IsBackground = true, Name = "saved players" };
        writer.Start();
    }

    public SavedPlayer? Find(string name)
    {
        lock (players)
            return players.GetValueOrDefault(name);
    }

    public void Put(IEnumerable<Player> changed)
    {
        lock (players)
            foreach (var player in changed)
            {
                players[player.Name] = player.Save();
                isBehind = true;
            }

        hasNews.Set();
    }

    /// <summary>Comes back when all is written.</summary>
    public void Dispose()
    {
        isEnding = true;
        hasNews.Set();
        writer.Join();
        hasNews.Dispose();
    }

    void Follow()
    {
        for (var isLast = false; !isLast;)
        {
            hasNews.WaitOne();
            isLast = isEnding;
            Write();
        }
    }

    void Write()
    {
        Dictionary<string, SavedPlayer> present;
        lock (players)
        {
            // Another server may have the file, one that has players.
            if (!isBehind)
                return;
            (present, isBehind) = (new(players), false);
        }

        var bytes = JsonSerializer.SerializeToUtf8Bytes(present);
        if (bytes.AsSpan().SequenceEqual(written))
            return;
        try
        {
            File.WriteAllBytes(path + ".new", bytes);
            File.Move(path + ".new", path, overwrite: true);
            (written, trouble) = (bytes, null);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The game goes on; the next save may have room, also when all have left.
            if (trouble != exception.Message)
                Console.Error.WriteLine($"The players could not be saved: {exception.Message}");
            (trouble, isBehind) = (exception.Message, true);
        }
    }
}
