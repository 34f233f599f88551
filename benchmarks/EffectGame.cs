/*
 * Packs the given effects into a temporary game and loads them, so that a benchmark can play them
 * by name. The constructor writes the sources, packs them, points the client's paths at the result
 * and preloads each effect. Frame then advances the engine and the batches by one step. Dispose
 * must be called to close the resource index and remove the folder.
 */
using System.Text;
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Benchmarks;

/// <summary>A small game whose effects are loaded.</summary>
internal sealed class EffectGame : IDisposable
{
    /// <summary>
    /// Holds the sources, the packed output and the client's own storage, so deleting this one
    /// folder removes them all.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("kelmo-effects-").FullName;

    public EffectGame(params (string Name, string Text)[] effects)
    {
        var game = Path.Combine(folder, "game");
        Directory.CreateDirectory(Path.Combine(game, "effect"));
        foreach (var (name, text) in effects)
            File.WriteAllText(Path.Combine(game, $"effect/{name}.json"), text, Encoding.UTF8);
        Directory.CreateDirectory(Path.Combine(game, "scripts"));
        File.WriteAllText(Path.Combine(game, "scripts/main.lua"), "");
        var output = Path.Combine(folder, "out");
        new GamePacker(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game), output,
            new PackOptions()).Pack();
        // Both roots have to be set before the index is initialised, and the index before the
        // effects are loaded through it.
        ClientPaths.StreamingAssetsRoot = Path.Combine(output, "package");
        ClientPaths.PersistentRoot = Path.Combine(folder, "client");
        ResourceIndexManager.Current.Init();

        GameClock.CaptureFrameRate = 60;
        EffectManager.Current.LoadEffectConfig();
        foreach (var (name, _) in effects)
            EffectManager.Current.PreloadTemplate(name, null, EffectLoadScope.DontDestroyOnLoad, false,
                DownloadPriority.DownloadPRI_Superlative_Sync);
        // Some frames pass before the constructor returns, so that work left over from loading is
        // not measured by the caller.
        for (var i = 0; i < 20; i++)
            Frame();
    }

    public static void Frame()
    {
        Runtime.Current.Step();
        BatchManager.Current.Update();
    }

    public void Dispose()
    {
        // The index goes first: on Windows a folder cannot be deleted while a file in it is open.
        ResourceIndexManager.Current.Shutdown();
        Directory.Delete(folder, recursive: true);
    }
}
