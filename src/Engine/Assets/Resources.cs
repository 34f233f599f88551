namespace Kelmo.Engine;

/// <summary>
/// Assets in the resource folder of the installed game, and every object that is loaded. A path names a bundle there,
/// of
/// which the main asset counts, or else any file, which becomes a text asset.
/// </summary>
public static class Resources
{
    internal const string Folder = "resources";

    const string BundleExtension = ".ab";

    /// <summary>Also those of inactive objects, and templates.</summary>
    public static object[] FindAll(Type type) => [.. Runtime.Current.Objects.All(type)];

    public static object? Load(string path) => Load(path, typeof(object));

    public static object? Load(string path, Type type) => LoadAll(path, type).FirstOrDefault();

    public static AssetRequest LoadAsync(string path) => LoadAsync(path, typeof(object));

    public static AssetRequest LoadAsync(string path, Type type) => new(Task.CompletedTask, () => LoadAll(path, type));

    public static object[] LoadAll(string path) => LoadAll(path, typeof(object));

    public static object[] LoadAll(string path, Type type)
    {
        if (Find(path) is not { } file)
            return [];
        if (!file.EndsWith(BundleExtension, StringComparison.Ordinal))
            return type.IsAssignableFrom(typeof(TextAsset))
                ? [new TextAsset(File.ReadAllBytes(file)) { Name = Path.GetFileName(path) }] : [];

        // An open bundle gives the same asset again.
        var open = Runtime.Current.OpenResources;
        if (!open.TryGetValue(file, out var bundle))
            open[file] = bundle = Bundle.Open(file);
        return bundle?.LoadAll(type) ?? [];
    }

    /// <summary>What the engine itself brings along: shaders.</summary>
    public static object? BuiltIn(Type type, string path) => type == typeof(Shader) ? Shader.Find(path) : null;

    /// <summary>Ends one asset. Who still shows it shows a missing one.</summary>
    public static void Unload(EngineObject? asset)
    {
        if (asset is SceneObject or Component)
            throw new ArgumentException($"{asset} is no asset: destroy it instead");
        EngineObject.DestroyNow(asset, assets: true);
    }

    /// <summary>Frees the assets that nobody refers to any more.</summary>
    public static AsyncOperation UnloadUnused()
    {
        var operation = new AsyncOperation();
        Runtime.Current.Bundles.Await(Task.Run(Collect), operation.Finish);
        return operation;
    }

    static void Collect()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        GC.WaitForPendingFinalizers();
    }

    /// <summary>Null for a path that leads out of the folder.</summary>
    static string? Find(string path)
    {
        var root = Path.GetFullPath(Path.Combine(Application.DataPath, Folder)) + Path.DirectorySeparatorChar;
        var file = Path.GetFullPath(Path.Combine(root, path));
        if (!file.StartsWith(root, StringComparison.Ordinal))
            return null;
        return File.Exists(file + BundleExtension) ? file + BundleExtension : File.Exists(file) ? file : null;
    }
}
