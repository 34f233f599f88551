/*
 * Copies the needed part of the sample game into a `PackedGame`, which `Install` then puts on a
 * client.
 */
using System.Runtime.CompilerServices;

namespace Kelmo.Tests;

/// <summary>The village of the sample game, packed once for all tests of a class.</summary>
public sealed class VillageGame : IDisposable
{
    /// <summary>
    /// These are beginnings of paths, not folders: "scene/village" also takes files such as
    /// scene/village.json.
    /// </summary>
    static readonly string[] Sources = ["scene/village", "prop", "material", "texture", "model/m_signpost", "model/m_chest"];

    readonly PackedGame game = new();

    public VillageGame()
    {
        var source = Path.Combine(SourceOf(), "../../../game");
        foreach (var file in Directory.EnumerateFiles(source, "*", SearchOption.AllDirectories))
        {
            var path = Path.GetRelativePath(source, file);
            if (Array.Exists(Sources, start => path.StartsWith(start, StringComparison.Ordinal)))
                game.Write(path, File.ReadAllBytes(file));
        }
    }

    public void Dispose() => game.Dispose();

    internal void Install(ResourceWorld client) => game.Install(client);

    /// <summary>
    /// The compiler fills in this source's own path, so the sample is found only while the source
    /// tree lies where it was compiled.
    /// </summary>
    static string SourceOf([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
