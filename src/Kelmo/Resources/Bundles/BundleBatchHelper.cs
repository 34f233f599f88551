using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Loads textures for scripts. Their functions are called when all are there, at once when they were loaded before.
/// </summary>
public class BundleBatchHelper
{
    /// <summary>The main textures of bundles, as an array in the order of the names.</summary>
    public static void LoadTextures(string[]? names, LuaFunctionRef? done)
    {
        if (names is not { Length: > 0 } || !LuaReference.IsSet(done))
            return;
        var wanted = names.Select(static name => new Wanted(name, name, null)).ToArray();
        Load(wanted, textures => done!.Call((object)textures), loadAllAssets: true);
    }

    /// <summary>One texture of a bundle by its name.</summary>
    public static void LoadTexture(string bundlePath, string textureName, LuaFunctionRef? done)
    {
        if (string.IsNullOrEmpty(bundlePath) || string.IsNullOrEmpty(textureName) || !LuaReference.IsSet(done))
            return;
        var wanted = new Wanted($"{bundlePath}:{textureName}", bundlePath, textureName);
        Load([wanted], textures => done!.Call(textures[0]), loadAllAssets: false);
    }

    /// <summary>Nothing follows when a bundle fails.</summary>
    static void Load(Wanted[] wanted, Action<Texture2D?[]> done, bool loadAllAssets)
    {
        var cache = ModelResourceManager.Current;
        var textures = Array.ConvertAll(wanted, item => cache.GetBundleTexture(item.Key));
        var handles = new LoaderHandle?[wanted.Length];
        var batch = BatchManager.Current.CreateBatch(OnLoaded);
        batch.Name = "Textures for scripts";
        for (var i = 0; i < wanted.Length; i++)
        {
            if (textures[i] == null)
                handles[i] = BatchManager.Current.AddToBatch(
                    batch, ClientPaths.ResourceUrl(wanted[i].Bundle), DownloadPriority.DownloadPRI_Common,
                    loadAllAssets: loadAllAssets);
        }

        if (batch.LoaderCount > 0)
        {
            batch.Seal();
            return;
        }

        LoadBatch.Release(batch);
        done(textures);

        void OnLoaded(LoadBatch loaded)
        {
            if (!LoadBatch.CheckSucceeded(loaded))
                return;
            for (var i = 0; i < wanted.Length; i++)
            {
                if (handles[i]?.Loader.Bundle is not { } bundle)
                    continue;
                textures[i] = wanted[i].Asset is { } name
                    ? bundle.Load<Texture2D>(name)
                    : bundle.LoadMain(typeof(Texture2D)) as Texture2D;
                cache.AddBundleTexture(wanted[i].Key, textures[i]);
            }

            done(textures);
        }
    }

    /// <summary>Without the name of an asset the bundle's main one.</summary>
    sealed record Wanted(string Key, string Bundle, string? Asset);
}
