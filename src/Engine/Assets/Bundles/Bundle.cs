namespace Kelmo.Engine;

/// <summary>
/// One opened bundle. The same file may be open several times, each with its own unload. Assets are read when they are
/// asked for; names count without folder, extension and case.
/// </summary>
public sealed class Bundle
{
    readonly BundleFile file;
    readonly IAssetOrigin? origin;
    readonly LoadedAsset[] assets;

    Bundle(BundleFile file, IAssetOrigin? origin)
    {
        (this.file, this.origin) = (file, origin);
        assets = [.. file.Entries.Select(static entry => new LoadedAsset(entry))];
        Runtime.Current.Bundles.Add(this);
    }

    /// <summary>Path below the resource root, without extension.</summary>
    public string Name => file.Name;

    public bool IsOpen { get; private set; } = true;

    /// <summary>False when there are newer files in the place of those that it was opened from.</summary>
    public bool IsCurrent => origin is not { IsCurrent: false };

    /// <summary>Names of all assets, the main one first.</summary>
    public string[] AssetNames => [.. assets.Select(static asset => asset.Entry.Name)];

    /// <summary>Null when there is no bundle at that place. What is taken out of it bears the origin.</summary>
    public static Bundle? Open(string path, long offset = 0, IAssetOrigin? origin = null) =>
        Wrap(Probe(() => BundleFile.Open(path, offset), path), origin);

    public static Bundle? Open(byte[] bytes, IAssetOrigin? origin = null) =>
        Wrap(Probe(() => BundleFile.Open(bytes), "data"), origin);

    /// <summary>Reads and checks on another thread.</summary>
    public static BundleRequest OpenAsync(string path, long offset = 0, IAssetOrigin? origin = null) =>
        new(Task.Run(() => Probe(() => BundleFile.Open(path, offset), path)), origin);

    public static BundleRequest OpenAsync(byte[] bytes) =>
        new(Task.Run(() => Probe(() => BundleFile.Open(bytes), "data")), null);

    public object? LoadMain(Type? type = null) => assets.Length == 0 ? null : Take(assets[0], type);

    /// <summary>The first asset of that name and type; null when there is none or it cannot be read.</summary>
    public object? Load(string name, Type? type = null)
    {
        var key = Key(name);
        foreach (var asset in assets)
            if (Key(asset.Entry.Name).Equals(key, StringComparison.OrdinalIgnoreCase) && Take(asset, type) is { } found)
                return found;
        return null;
    }

    public T? Load<T>(string name) where T : class => (T?)Load(name, typeof(T));

    public object[] LoadAll(Type? type = null)
    {
        var found = new List<object>();
        foreach (var asset in assets)
            if (Take(asset, type) is { } target)
                found.Add(target);
        return [.. found];
    }

    /// <summary>Inflates on another thread; the asset itself is made at the start of a later frame.</summary>
    public AssetRequest LoadAsync(string name, Type? type = null)
    {
        var key = Key(name);
        return new AssetRequest(ReadAhead(asset =>
            Key(asset.Entry.Name).Equals(key, StringComparison.OrdinalIgnoreCase), type),
            () => Load(name, type) is { } found ? [found] : []);
    }

    public AssetRequest LoadAllAsync(Type? type = null) => new(ReadAhead(static _ => true, type), () => LoadAll(type));

    /// <summary>Whether the assets of a bundle can be referred to at the moment.</summary>
    public static bool IsAnyOpen(string name) => Runtime.Current.Bundles.IsOpen(name);

    /// <summary>What lives on from an earlier opening is not made a second time.</summary>
    public void Adopt(IEnumerable<EngineObject?> living)
    {
        var places = assets.ToLookup(static asset => asset.Entry.Name);
        foreach (var target in living.OfType<EngineObject>().Where(static target => target.IfCurrent() != null))
            places[target.Name].FirstOrDefault(asset =>
                asset.Living == null && AssetTypes.Of(asset.Entry.Kind)?.Is(target.GetType()) == true)?.Keep(target);
    }

    /// <param name="withAssets">Also destroys everything that was taken from this opening.</param>
    public void Unload(bool withAssets)
    {
        if (!IsOpen)
            return;
        IsOpen = false;
        Runtime.Current.Bundles.Remove(this);
        file.Dispose();
        foreach (var asset in assets)
        {
            // A scene that was prepared but never entered is of no use to anybody.
            if ((withAssets || asset.Entry.Kind == AssetKind.Scene) && asset.Living is EngineObject target)
                EngineObject.DestroyNow(target, true);
            asset.Forget();
        }
    }

    internal object? Find(ulong id, Type? type) => Locate(id) is { } asset ? Take(asset, type) : null;

    internal LoadedAsset? Locate(ulong id) => Array.Find(assets, asset => asset.Entry.Id == id);

    /// <summary>Where an asset of this bundle finds another one; null when that is in no open bundle.</summary>
    internal (Bundle Bundle, LoadedAsset Asset)? Locate(AssetReference reference) =>
        reference.Bundle.Length > 0 ? Runtime.Current.Bundles.Locate(reference)
        : Locate(reference.Id) is { } asset ? (this, asset)
        : null;

    /// <summary>While the bundle is open, its scenes can be loaded by name.</summary>
    internal void ProvideScenes()
    {
        foreach (var asset in assets)
            if (asset.Entry.Kind == AssetKind.Scene)
                Runtime.Current.Scenes.Provide(
                    asset.Entry.Name, () => Fill(asset), () => new AssetPreparation(this, asset).Advance);
    }

    internal void WithdrawScenes()
    {
        foreach (var asset in assets)
            if (asset.Entry.Kind == AssetKind.Scene)
                Scenes.Withdraw(asset.Entry.Name);
    }

    internal static Bundle? Wrap(BundleFile? file, IAssetOrigin? origin) => file == null ? null : new Bundle(file, origin);

    static BundleFile? Probe(Func<BundleFile> open, string source)
    {
        try
        {
            return open();
        }
        catch (BundleVersionException exception)
        {
            EngineLog.Write($"{source}: {exception.Message}", LogKind.Error);
        }
        catch (AssetFormatException)
        {
            // Callers probe files that may be no bundles.
        }

        return null;
    }

    /// <summary>What was read becomes the scene itself, since nobody else wants it.</summary>
    void Fill(LoadedAsset scene)
    {
        if (Take(scene) is not SceneObject root)
            return;
        scene.Forget();
        root.Node.MoveTo(Runtime.Current.Scenes.Active);
        root.RefreshActive();
    }

    static string Key(string name)
    {
        var start = name.AsSpan().LastIndexOfAny('/', '\\') + 1;
        var end = name.LastIndexOf('.');
        return end > start ? name[start..end] : name[start..];
    }

    internal object? Take(LoadedAsset asset, Type? type = null)
    {
        if (AssetTypes.Of(asset.Entry.Kind) is not { } kind || !kind.MayBe(type))
            return null;
        var found = asset.Living ?? Read(asset, kind);
        return type == null || type.IsInstanceOfType(found) ? found : null;
    }

    object? Read(LoadedAsset asset, AssetType kind)
    {
        if (!IsOpen || asset.IsBeingRead)
            return null;
        var bundles = Runtime.Current.Bundles;
        var objects = Runtime.Current.Objects;
        var isPartOfTemplate = objects.IsReadingTemplate;
        asset.IsBeingRead = true;
        try
        {
            if (++bundles.Reading > BundleSystem.LongestChain)
                throw new AssetFormatException("too many assets need one another");
            var source = new AssetSource(this, asset, asset.TakeBytes() ?? file.Read(asset.Entry));
            objects.IsReadingTemplate = asset.Entry.Kind == AssetKind.Template;
            var made = kind.Read(source);
            if (made is EngineObject target)
                target.AssetOrigin = origin;
            asset.Keep(made);
            return made;
        }
        catch (AssetFormatException exception)
        {
            asset.Forget();
            EngineLog.Write($"{Name}: {asset.Entry.Name} cannot be read: {exception.Message}", LogKind.Error);
        }
        finally
        {
            bundles.Reading--;
            objects.IsReadingTemplate = isPartOfTemplate;
            asset.IsBeingRead = false;
        }

        return null;
    }

    Task ReadAhead(Func<LoadedAsset, bool> isWanted, Type? type)
    {
        var wanted = Array.FindAll(assets, asset => asset.Living == null && isWanted(asset)
            && AssetTypes.Of(asset.Entry.Kind) is { } kind && kind.MayBe(type));
        return Task.Run(() => Array.ForEach(wanted, ReadAhead));
    }

    /// <summary>Called on another thread.</summary>
    internal void ReadAhead(LoadedAsset asset)
    {
        if (asset.Living != null)
            return;
        try
        {
            asset.ReadAhead(file.Read(asset.Entry));
        }
        catch (Exception exception) when (exception is AssetFormatException or ObjectDisposedException)
        {
            // Loading reads again and says what is wrong.
        }
    }
}
