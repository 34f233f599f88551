using System.Diagnostics;
using System.IO.Compression;
using System.Text.Json.Nodes;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>A small game on its way to a player: packed from its folder, handed out by its server, installed.</summary>
sealed class GameWorld : IDisposable
{
    public const int FirstVersion = 12;

    readonly TemporaryFolder folder = new();

    public GameWorld(string mainScript = "")
    {
        Directory.CreateDirectory(folder["out/server"]);
        Server = new SampleServer(folder["out"]);
        Write("settings.lua", $$"""
            Settings = {
              ChannelName = 'test', ClientLabel = 'a&b', RequestTag = 'tag',
              VersionServerUrl = '{{Server.Web.Url}}/version',
              BackupVersionServerUrl = '{{Server.Web.Url}}/version?backup=1',
              WebLogUrl = '{{Server.Web.Url}}/weblog', SceneDownload = 1, OnDemandDownload = 1,
            }
            """);
        Write("scripts/main.lua", mainScript);
        Release(FirstVersion);
        Install();
    }

    public SampleServer Server { get; }

    /// <summary>Where the client is installed.</summary>
    public string Package => folder["installed"];

    /// <summary>Where it writes.</summary>
    public string Storage => folder["storage"];

    /// <summary>Where its host shows what happens.</summary>
    public string Host => folder["host"];

    /// <summary>What the packer has written.</summary>
    public string Output => folder["out"];

    /// <summary>The version requests so far.</summary>
    public SeenRequest[] Questions => [.. Server.Web.Requests.Where(static request => request.Path == "/version")];

    public void Write(string path, string text) => Write(path, ResourceWorld.Bytes(text));

    public void Write(string path, byte[] bytes) => ResourceWorld.Put(folder["game/" + path], bytes);

    public bool Has(string path) => File.Exists(folder["game/" + path]);

    public void Delete(string path) => File.Delete(folder["game/" + path]);

    /// <summary>Puts another file in the place of one of the newest release.</summary>
    public void Serve(string path, byte[] bytes) => ResourceWorld.Put(folder["out/server/" + path], bytes);

    /// <summary>A file of the newest release.</summary>
    public byte[] ReadServed(string path) => File.ReadAllBytes(folder["out/server/" + path]);

    /// <summary>The paths of all files that the newest release has.</summary>
    public string[] ServedFiles
    {
        get
        {
            using var archive = new ZipArchive(new MemoryStream(ReadServed(PackageLayout.ServerManifestArchive)));
            using var list = archive.Entries[0].Open();
            return [.. JsonNode.Parse(list)!.AsObject().Select(static file => file.Key[1..])];
        }
    }

    /// <summary>Packs the game as it is now; the server hands it out from here on.</summary>
    /// <param name="clock">By how much the clock of the machine that packs is wrong.</param>
    /// <param name="isElsewhere">On a machine that has never packed the game before.</param>
    public void Release(int version, TimeSpan clock = default, bool isElsewhere = false)
    {
        if (isElsewhere)
            File.Delete(folder["out/state.json"]);
        WriteVersion(version);
        Pack(Output, clock);
    }

    /// <summary>The same in a process of its own, which may be killed.</summary>
    public Process StartRelease(int version)
    {
        WriteVersion(version);
        return Process.Start(new ProcessStartInfo(
            "dotnet", [typeof(GamePacker).Assembly.Location, folder["game"], Output])
        {
            RedirectStandardOutput = true, RedirectStandardError = true,
        })!;
    }

    /// <summary>Packs the game as it is now into any folder.</summary>
    public void Pack(string output, TimeSpan clock = default)
    {
        var source = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder["game"]);
        new GamePacker(source, output, new PackOptions(), new WrongClock(clock)).Pack();
    }

    /// <summary>Puts the newest release where the client finds its package.</summary>
    public void Install()
    {
        if (Directory.Exists(Package))
            Directory.Delete(Package, recursive: true);
        foreach (var file in Directory.GetFiles(folder["out/package"], "*", SearchOption.AllDirectories))
            ResourceWorld.Put(Package + file[folder["out/package"].Length..], File.ReadAllBytes(file));
    }

    void WriteVersion(int version) => Write("game.json", $$"""{ "appVersion": {{version}}, "resVersion": 50 }""");

    public void Dispose()
    {
        Server.Dispose();
        folder.Dispose();
    }

    sealed class WrongClock(TimeSpan error) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UtcNow + error;
    }
}
