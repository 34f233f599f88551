/*
 * Finds or loads the templates, atlases, textures and fonts of the UI and delivers them to panels
 * and completions. The public methods build a UIResRequest and pass it to Request, which tries the
 * cached asset, then a held bundle, then a load under way, and only then starts one.
 * OnBundleLoaded serves those who waited through TakeFromBundle, which ends in Complete or in
 * Fail. Complete counts a use of the asset, which a closed panel gives back at once. OnLate calls
 * Expire from time to time.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Loads what the UI shows, each bundle once for all who wait for it, and keeps it while it is used. What was loaded
/// for no panel, or for one that wants to keep it, stays.
/// </summary>
public sealed partial class UIResManager : ScriptComponent
{
    const string UIFolder = "ui/";
    const string ViewFolder = "view/";
    const string AtlasFolder = "atlas/";
    const string TextureFolder = "texture/";
    const string FontFolder = "font/";

    /// <summary>
    /// By bundle path. An entry means that a load is under way, so whoever adds one must start the
    /// load that removes it.
    /// </summary>
    readonly Dictionary<string, List<UIResRequest>> waiting = new(StringComparer.Ordinal);
    /// <summary>
    /// A path in here is not refused for good: IsStillMissing also looks whether the file has
    /// arrived since.
    /// </summary>
    readonly HashSet<string> failed = new(StringComparer.Ordinal);
    readonly HashSet<string> reported = new(StringComparer.Ordinal);

    /// <summary>Nothing is left to do once there is an instance.</summary>
    public void Init()
    {
    }

    /// <summary>Loads the template of a panel's view. The panel makes its view of it.</summary>
    public void Load(UIPanel panel, string path) =>
        Request(TemplateRequest(UIResKind.UIViewPrefab, panel, path), DownloadPriority.DownloadPRI_Layout);

    /// <summary>The function is called by the panel and gets the template itself.</summary>
    public void RequestTemplate(
        UIPanel? panel, string path, LuaFunctionRef? function = null, Action<UIResRequest>? completion = null)
    {
        // Shares its key with a view's template of the same path, so both use one cached asset;
        // only this kind marks it as handed out.
        var request = TemplateRequest(UIResKind.UIPrefab, panel, path);
        (request.callback, request.completion) = (function, completion);
        Request(request, DownloadPriority.DownloadPRI_Layout);
    }

    public void RequestSprite(
        UIPanel? panel, UILib.Image? image, string atlasName, string spriteName, LuaFunctionRef? function,
        SceneObject? group = null, Action<UIResRequest>? completion = null)
    {
        var request = SpriteRequest(atlasName, spriteName);
        (request.panel, request.image, request.group) = (panel, image, group);
        (request.callback, request.completion) = (function, completion);
        Request(request, DownloadPriority.DownloadPRI_Layout);
    }

    /// <summary>
    /// One bundle holds a whole folder, but each texture is cached by itself: folder "icons" and
    /// texture "sword" give the bundle path "texture/icons" and the key "icons/sword".
    /// </summary>
    public void RequestTexture(
        UIPanel? panel, UILib.RawImage? image, string folder, string textureName, LuaFunctionRef? function,
        SceneObject? group = null, Action<UIResRequest>? completion = null) => Request(new UIResRequest
        {
            panel = panel, kind = UIResKind.Texture, key = TextureKey(folder, textureName),
            bundlePath = TextureFolder + folder, firstName = folder, secondName = textureName, rawImage = image,
            callback = function, group = group, completion = completion,
        }, DownloadPriority.DownloadPRI_Layout);

    public void RequestStaticFont(
        UIPanel? panel, UILib.Text? text, string fontName, LuaFunctionRef? function, SceneObject? group = null,
        Action<UIResRequest>? completion = null) => Request(new UIResRequest
        {
            panel = panel, kind = UIResKind.StaticFont, key = fontName, bundlePath = FontFolder + fontName,
            firstName = fontName, secondName = fontName, text = text, callback = function, group = group,
            completion = completion,
        }, DownloadPriority.DownloadPRI_Common);

    /// <summary>Made on first use. A destroyed one, at the end of the program, is not made again.</summary>
    public static UIResManager Current => ClientParts.Find<UIResManager>() is { } made ? made : ClientParts.Component<UIResManager>();

    protected override void OnLate()
    {
        var now = GameClock.RealTime;
        if (now <= lastCheck + SecondsBetweenChecks)
            return;
        // Set to now and not moved on by one interval, so a long pause is followed by one check
        // and not by several.
        lastCheck = now;
        Expire(now);
    }

    /// <summary>Below the resource root.</summary>
    static string FileOf(string bundlePath) => UIFolder + bundlePath + PackageLayout.BundleExtension;

    static UIResRequest TemplateRequest(UIResKind kind, UIPanel? panel, string path)
    {
        var name = TemplateName(path);
        return new UIResRequest
        {
            panel = panel, kind = kind, key = path, bundlePath = ViewFolder + path, firstName = name, secondName = name,
        };
    }

    static UIResRequest SpriteRequest(string atlasName, string spriteName) => new()
    {
        kind = UIResKind.UIAtlas, key = AtlasFolder + atlasName, bundlePath = AtlasFolder + atlasName, firstName = atlasName,
        secondName = spriteName,
    };

    /// <summary>
    /// Takes the second part, whatever follows: "shop/Main" and "shop/Main/x" both give "Main",
    /// while "shop" throws.
    /// </summary>
    static string TemplateName(string path) => path.Split('/') is [_, var name, ..]
        ? name
        : throw new ArgumentException($"\"{path}\" is no path of a folder and a name");

    internal static string TextureKey(string folder, string textureName) => $"{folder}/{textureName}";

    /// <summary>What is there already arrives before this returns.</summary>
    void Request(UIResRequest request, DownloadPriority priority)
    {
        PathGuard.Check(request.bundlePath);
        if (request is { panel: not null, IsForPicture: true })
            request.serial = request.panel.NextRequestSerial();
        // Taken before anything can arrive, so it goes by the order of the requests and not by
        // that of the loads.
        if (request.Target is { } target)
            request.Wish = Wishes.Of(target).Add();
        if (Find(request.key) is { } cached)
        {
            // An exception from here or from TakeFromBundle below reaches the caller;
            // TryTakeFromBundle guards only requests that waited.
            Complete(request, cached);
        }
        else if (FindBundle(request.bundlePath) is { } bundle)
        {
            bundle.Retain(GameClock.RealTime);
            TakeFromBundle(request, bundle);
        }
        else if (waiting.TryGetValue(request.bundlePath, out var others))
        {
            others.Add(request);
        }
        else if (IsNowhere(request.bundlePath))
        {
            Fail(request);
        }
        else
        {
            // Entered before the load starts: if that ends at once, OnBundleLoaded must find the
            // list, or it would stay behind and later requests would wait on it for ever.
            waiting.Add(request.bundlePath, [request]);
            LoadBundle(request.bundlePath, priority, OnBundleLoaded);
        }
    }

    void LoadBundle(string bundlePath, DownloadPriority priority, Action<LoadBatch, string> loaded)
    {
        var batch = BatchManager.Current.CreateBatch(batch => loaded(batch, bundlePath));
        batch.Name = bundlePath;
        BatchManager.Current.AddToBatch(batch, ClientPaths.ResourceUrl(FileOf(bundlePath)), priority);
        batch.Seal();
    }

    void OnBundleLoaded(LoadBatch batch, string bundlePath)
    {
        // Taken out before anyone is served: a script may request the same bundle again, which
        // must not change the list being walked.
        waiting.Remove(bundlePath, out var requests);
        var bundle = Hold(batch, bundlePath);
        if (bundle == null)
            failed.Add(bundlePath);
        foreach (var request in requests ?? [])
            TryTakeFromBundle(request, bundle);
    }

    /// <summary>True when loading it again would only be reported again.</summary>
    bool IsNowhere(string bundlePath) => !ResourceIndexManager.DirectFileRead.Value && IsStillMissing(bundlePath)
        && !(ClientConfig.OnDemandDownload.Value
            && ResourceIndexManager.Current.NeedsDownload(ClientPaths.ResourceUrl(FileOf(bundlePath))));

    /// <summary>It failed, and there is no file on this machine yet.</summary>
    bool IsStillMissing(string bundlePath) => failed.Contains(bundlePath)
        && ResourceIndexManager.Current.GetLocation(ClientPaths.ResourceUrl(FileOf(bundlePath)))
            == ResourceLocationKind.RESOURCE_NOT_FOUND;

    /// <summary>None when the bundle could not be loaded: whoever asks next tries again.</summary>
    UIBundleRef? Hold(LoadBatch batch, string bundlePath)
    {
        if (batch.Handles is not [{ Loader: { Bundle: not null } loader }, ..])
            return null;
        // It can be there already, since PreloadBundle does not enter its load in waiting and a
        // request may load the same bundle beside it. The one that ends second then adds a use to
        // the first.
        if (FindBundle(bundlePath) is { } bundle)
            bundle.Retain(GameClock.RealTime);
        else
            bundles.Add(bundlePath, bundle = new UIBundleRef(loader, GameClock.RealTime));
        return bundle;
    }

    /// <summary>One that fails in a script does not stop the others.</summary>
    void TryTakeFromBundle(UIResRequest request, UIBundleRef? bundle)
    {
        try
        {
            TakeFromBundle(request, bundle);
        }
        catch (Exception exception)
        {
            ClientLog.Error("After loading {0} of {1}: {2}", request.secondName, request.bundlePath, exception);
        }
    }

    void TakeFromBundle(UIResRequest request, UIBundleRef? bundle)
    {
        // Looked up again, since a waiter served earlier may have loaded it: of ten requests for
        // sprites of one atlas, the first loads the holder and the other nine find it here.
        var cached = Find(request.key);
        if (cached == null && bundle?.Loader.Bundle is { } opened)
        {
            // For an atlas the bundle is asked for the holder, whose name is firstName; secondName
            // is only the sprite wanted from it.
            var name = request.kind == UIResKind.UIAtlas ? request.firstName : request.secondName;
            cached = LoadInto(opened, name, TypeOf(request.kind), request.key, request.bundlePath);
        }

        if (cached == null)
        {
            Fail(request);
            return;
        }

        PinRequestAsset(request);
        Complete(request, cached);
    }

    /// <summary>
    /// The script's function is given up without a call, and completion is not called either;
    /// Failure takes its place. Preload groups are told last, so that they do not wait for this
    /// asset.
    /// </summary>
    void Fail(UIResRequest request)
    {
        request.callback?.Dispose();
        request.panel?.OnResourceMissing(request);
        request.Failure?.Invoke();
        LeaveOutOfGroups(request);
    }

    /// <summary>
    /// Adds one use in each case. An open panel keeps it, a closed one gives it back here, and
    /// without a panel it is not given back here, so the asset stays. The completion runs in all
    /// three cases, after the function has been left to the panel or disposed.
    /// </summary>
    void Complete(UIResRequest request, UICachedAsset cached)
    {
        cached.Retain();
        cached.IsHandedOut |= request.kind == UIResKind.UIPrefab;
        request.asset = cached.Asset;
        if (request.panel is { IsClosed: false } panel)
        {
            panel.OnResourceLoaded(request);
        }
        else
        {
            request.callback?.Dispose();
            if (request.panel != null)
                ReleaseAsset(request.key);
        }

        request.completion?.Invoke(request);
    }

    static Type TypeOf(UIResKind kind) => kind switch
    {
        UIResKind.UIAtlas => typeof(UILib.UIAtlasHolder),
        UIResKind.Texture => typeof(Texture),
        UIResKind.StaticFont => typeof(Font),
        _ => typeof(SceneObject),
    };

    /// <summary>None, and one line in the log, when the bundle has no such asset.</summary>
    EngineObject? Load(Bundle bundle, string name, Type type, string key)
    {
        var asset = (type == typeof(SceneObject) ? ReadTemplate(bundle, name) : bundle.Load(name, type)) as EngineObject;
        // Done as soon as the atlas is loaded, before any request gets it.
        if (asset is UILib.UIAtlasHolder atlas)
            atlas.BuildIndex();
        if (asset == null)
            ReportOnce(key, "The bundle {0} has no {1} {2}", bundle.Name, type.Name, name);
        return asset;
    }

    /// <summary>
    /// Only the first message for a key is logged, even if a later one has another text.
    /// </summary>
    void ReportOnce(string key, string format, params object?[] arguments)
    {
        if (reported.Add(key))
            ClientLog.Error(format, arguments);
    }
}
