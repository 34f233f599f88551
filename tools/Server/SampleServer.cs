using System.Text;

namespace Kelmo.Server;

/// <summary>Version, resource and game server of one packed game, on loopback. Port 0 takes a free one.</summary>
public sealed class SampleServer : IDisposable
{
    readonly string folder;
    readonly string files;
    readonly World? world;

    /// <summary>The folder is what the packer wrote: "package" and "server" lie in it.</summary>
    /// <param name="clock">By which monsters, wounds and the weather live.</param>
    public SampleServer(string folder, int webPort = 0, int gamePort = 0, TimeProvider? clock = null)
    {
        this.folder = Path.GetFullPath(folder);
        files = Path.Combine(folder, "server");
        Version = new VersionAnswer(folder);
        Game = new GameServer(gamePort);
        try
        {
            world = World.Open(Game, folder, clock ?? TimeProvider.System);
            Web = new WebServer(webPort, Answer);
        }
        catch
        {
            Game.Dispose();
            world?.Dispose();
            throw;
        }

        Version.Settings["DownloadUrl"] = Version.Settings["BackupDownloadUrl"] = Web.Url;
        Version.Settings["ErrorUploadUrl"] = Version.Settings["LogUploadUrl"] = Web.Url + "/upload";
        Version.Settings["GameServer"] = $"127.0.0.1:{Game.Port}";
        Game.Handle((int)GameMessage.Release, (session, _) => TellRelease(session));
        Game.Start();
    }

    public VersionAnswer Version { get; }

    public WebServer Web { get; }

    public GameServer Game { get; }

    public GuestList Guests { get; } = new();

    /// <summary>The game's port is the one after the web port; null, and which one it is, when one of them is taken.</summary>
    public static SampleServer? TryOpen(string folder, int webPort, out string? trouble)
    {
        trouble = null;
        try
        {
            return new SampleServer(folder, webPort, webPort + 1) { Web = { Remembers = false } };
        }
        catch (IOException exception)
        {
            trouble = exception.Message;
            return null;
        }
    }

    public void Dispose()
    {
        Web.Dispose();
        Game.Dispose();
        world?.Dispose();
    }

    void TellRelease(GameSession session)
    {
        var message = Game.Begin((int)GameMessage.Release);
        message.Write(Version.ReadRelease());
        message.WriteText(Encoding.ASCII.GetBytes(Version.ManifestMd5), 32);
        Game.Send(session, message.Message);
    }

    byte[]? Answer(SeenRequest request)
    {
        if (request.Method == "POST" || request.Path == "/weblog")
            return [];
        if (request.Path == "/guest")
            return Welcome(request);
        return request.Path == "/version" ? Version.Write(request) : ReadFile(request.Path);
    }

    /// <summary>Says which folder is served; who plays that game becomes a guest.</summary>
    byte[] Welcome(SeenRequest request)
    {
        if (request.Query["folder"] == folder && int.TryParse(request.Query["process"], out var process))
            Guests.Add(process);
        return Encoding.UTF8.GetBytes(folder);
    }

    // A versioned address has the version in front of the path.
    byte[]? ReadFile(string path)
    {
        var second = path.IndexOf('/', 1);
        if (second > 0 && int.TryParse(path.AsSpan(1, second - 1), out _))
            path = path[second..];
        var file = PathGuard.StaysInside(path) ? PathGuard.Combine(files, path) : null;
        return File.Exists(file) ? File.ReadAllBytes(file) : null;
    }
}
