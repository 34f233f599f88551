using System.Runtime.CompilerServices;

namespace Kelmo.Tests;

/// <summary>The sample game's models, packed once for all tests of a class.</summary>
public sealed class EntityGame : IDisposable
{
    readonly PackedGame game = new();

    public EntityGame()
    {
        var source = Path.Combine(SourceOf(), "../../../game");
        foreach (var folder in new[] { "model", "material", "texture" })
            foreach (var file in Directory.GetFiles(Path.Combine(source, folder)))
                if (!File.ReadAllText(file).Contains("@scene/"))
                    game.Write($"{folder}/{Path.GetFileName(file)}", File.ReadAllBytes(file));
    }

    public void Dispose() => game.Dispose();

    internal void Install(ResourceWorld client) => game.Install(client);

    static string SourceOf([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
