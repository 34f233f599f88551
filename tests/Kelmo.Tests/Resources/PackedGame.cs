using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>A small game's folder that the packer turns into the package of an installed client.</summary>
sealed class PackedGame : IDisposable
{
    readonly TemporaryFolder folder = new();
    PackOptions? packed;

    public PackedGame() => Write("scripts/main.lua", "print 'hello'");

    public void Write(string path, string text) => Write(path, ResourceWorld.Bytes(text));

    public void Write(string path, byte[] bytes)
    {
        ResourceWorld.Put(folder["game/" + path], bytes);
        packed = null;
    }

    /// <summary>Starts the client with the game as it is now.</summary>
    public void Install(ResourceWorld client, PackOptions? options = null)
    {
        Pack(options ?? new PackOptions());
        ClientPaths.StreamingAssetsRoot = folder["out/package"];
        ResourceCipherConfig.Current.Load();
        client.Restart();
    }

    /// <summary>A file as the resource server hands it out.</summary>
    public byte[] Served(string path) => File.ReadAllBytes(folder["out/server/" + path]);

    void Pack(PackOptions options)
    {
        if (packed == options)
            return;
        var source = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder["game"]);
        new GamePacker(source, folder["out"], options).Pack();
        packed = options;
    }

    public void Dispose()
    {
        folder.Dispose();
        ResourceCipherConfig.Current.Load();
    }
}
