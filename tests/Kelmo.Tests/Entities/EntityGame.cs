/*
 * Builds the sample game that the entity tests share. The constructor writes everything into one
 * PackedGame: a game.json, texts and bodies made in code, and files from the real game folder.
 * Install then puts the result on a client, and Serve offers a single bundle for download later
 * on.
 */
using System.Runtime.CompilerServices;

namespace Kelmo.Tests;

/// <summary>The sample game's models, packed once for all tests of a class.</summary>
public sealed class EntityGame : IDisposable
{
    readonly PackedGame game = new();

    /// <summary>The only model that is not installed.</summary>
    const string Far = "model/m_potion";

    public EntityGame()
    {
        game.Write("game.json", $$"""{ "downloads": ["{{Far}}", "{{EffectSamples.Far}}"] }""");
        foreach (var (path, text) in EffectSamples.Files.Concat(AuthoredSamples.Files))
            game.Write(path, text);
        foreach (var (name, file) in BodyFiles.All)
            game.Write($"model/m_{name}.glb", file);
        foreach (var (name, shader, colour) in BodyFiles.Materials)
            game.Write($"material/{name}.json", $$"""{ "shader": "{{shader}}", "values": { "_Color": "{{colour}}" } }""");
        // From tests/Kelmo.Tests/Entities it is three folders up to the root, so the source tree
        // has to be there when the tests run.
        var source = Path.Combine(SourceOf(), "../../../game");
        foreach (var file in new[] { "prop/disc.glb", "sound/click.wav", "sound/open.wav" })
            game.Write(file, File.ReadAllBytes(Path.Combine(source, file)));
        foreach (var folder in new[] { "model", "material", "texture", "effect" })
            foreach (var file in Directory.GetFiles(Path.Combine(source, folder)))
                if (!File.ReadAllText(file).Contains("@scene/"))
                    game.Write($"{folder}/{Path.GetFileName(file)}", File.ReadAllBytes(file));
    }

    public void Dispose() => game.Dispose();

    /// <summary>For the next client that it is installed on.</summary>
    internal void Write(string path, string text) => game.Write(path, text);

    internal void Install(ResourceWorld client) => game.Install(client);

    /// <summary>From now on the server has the potion.</summary>
    internal void ServePotion(ResourceWorld client) => Serve(client, Far);

    internal void Serve(ResourceWorld client, string bundle)
    {
        var path = PackageLayout.Bundle(bundle);
        // The bundle is there before the manifest is published, so whoever reads the manifest
        // finds the file.
        client.Serve("/" + path, game.Served(path));
        client.PublishManifest();
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so callers leave the argument out.
    /// </summary>
    static string SourceOf([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
