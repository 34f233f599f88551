using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// Assets that are there when the call returns.
public sealed partial class UIResManager
{
    const string DefaultFont = "default";

    readonly Dictionary<string, Font> fonts = new(StringComparer.Ordinal);

    public void LoadDefaultFont() => GetFont(DefaultFont);

    /// <summary>
    /// Shows a text in a font that draws its characters on demand. A missing one is replaced by the default font.
    /// </summary>
    /// <param name="function">Gets the text.</param>
    public void ApplyDynamicFont(UILib.Text? text, string fontName, LuaFunctionRef? function)
    {
        var font = GetFont(fontName) is { } found ? found : FindDefaultFont();
        if (text == null)
        {
            function?.Dispose();
            return;
        }

        text.Font = font;
        Wishes.End(text);
        function.RunOnce(text);
    }

    public void LoadDynamicFonts(params string[] dynamicsFonts)
    {
        foreach (var name in dynamicsFonts)
            GetFont(name);
    }

    /// <summary>None, after a warning, when there is no such bundle. Whoever asks for it unloads it.</summary>
    public Bundle? LoadUIBundle(string bundlePath) => BundleAssetHelper.LoadBundle(FileOf(bundlePath));

    public SceneObject? LoadTemplate(string path)
    {
        var cached = LoadNow(path, ViewFolder + path, TemplateName(path), typeof(SceneObject));
        if (cached != null)
            cached.IsHandedOut = true;
        return cached?.Asset as SceneObject;
    }

    public UILib.UIAtlasHolder? LoadAtlas(string atlasName) =>
        LoadNow(AtlasFolder + atlasName, AtlasFolder + atlasName, atlasName, typeof(UILib.UIAtlasHolder))?.Asset
            as UILib.UIAtlasHolder;

    /// <summary>The use that is counted is given back with <see cref="ReleaseAsset"/>.</summary>
    public Texture? GetTexture(string folder, string textureName) => LoadImageTexture(folder, textureName);

    public Texture? LoadImageTexture(string folder, string textureName) =>
        LoadNow(TextureKey(folder, textureName), TextureFolder + folder, textureName, typeof(Texture))?.Asset
            as Texture;

    public Font? LoadStaticFont(string fontName) =>
        LoadNow(fontName, FontFolder + fontName, fontName, typeof(Font))?.Asset as Font;

    /// <summary>None when there is no such font. Nobody looks for it again until there is a file.</summary>
    public Font? GetFont(string fontName)
    {
        var path = FontFolder + fontName;
        if (fonts.GetValueOrDefault(fontName).IfCurrent() is { } known)
            return known;
        if (IsStillMissing(path))
            return null;
        if (LoadUIBundle(path) is not { } bundle)
        {
            failed.Add(path);
            return null;
        }

        BundleAssetHelper.UnloadDeferred(bundle);
        var font = Load(bundle, fontName, typeof(Font), fontName) as Font;
        if (font != null)
            fonts[fontName] = font.ForAll();
        return font;
    }

    /// <summary>None unless the atlas is in memory.</summary>
    public Sprite? FindSprite(string atlasName, string spriteName) =>
        Find(AtlasFolder + atlasName) is { } cached ? SpriteOf(cached, spriteName) : null;

    /// <param name="key">With which the use of the atlas is given back.</param>
    public Sprite? GetSprite(string atlasName, string spriteName, out string? key)
    {
        var atlas = LoadAtlas(atlasName);
        key = atlas == null ? null : AtlasFolder + atlasName;
        return atlas.OrNull()?.GetSprite(spriteName);
    }

    /// <summary>None, when the atlas has to be loaded first; the completion then asks again.</summary>
    /// <param name="key">With which the use of the atlas is given back.</param>
    public Sprite? GetSpriteOrRequest(
        string atlasName, string spriteName, Action<UIResRequest>? completion, out string? key) =>
        GetSpriteOrRequest(atlasName, spriteName, completion, null, out key);

    /// <param name="failure">Called in place of the completion when there is no such atlas.</param>
    internal Sprite? GetSpriteOrRequest(
        string atlasName, string spriteName, Action<UIResRequest>? completion, Action? failure, out string? key)
    {
        key = null;
        if (Find(AtlasFolder + atlasName) is not { } cached)
        {
            var request = SpriteRequest(atlasName, spriteName);
            (request.completion, request.Failure) = (completion, failure);
            Request(request, DownloadPriority.DownloadPRI_Layout);
            return null;
        }

        cached.Retain();
        key = cached.Key;
        return SpriteOf(cached, spriteName);
    }

    /// <summary>Stands in for every font that is missing.</summary>
    internal Font FindDefaultFont()
    {
        if (GetFont(DefaultFont) is { } font)
            return font;
        var standard = new Font().ForAll();
        standard.SetOrigin(new ResourceOrigin(ClientPaths.ResourceUrl(FileOf(FontFolder + DefaultFont))));
        fonts[DefaultFont] = standard;
        return standard;
    }

    static Sprite? SpriteOf(UICachedAsset cached, string spriteName) =>
        (cached.Asset as UILib.UIAtlasHolder).OrNull()?.GetSprite(spriteName);

    /// <summary>Counts one use. None when the bundle has no such asset; one that is missing is reported once.</summary>
    UICachedAsset? LoadNow(string key, string bundlePath, string name, Type type)
    {
        var cached = Find(key);
        if (cached == null)
        {
            PathGuard.Check(bundlePath);
            if ((IsNowhere(bundlePath) ? null : LoadUIBundle(bundlePath)) is not { } bundle)
            {
                failed.Add(bundlePath);
                throw new FileNotFoundException($"there is no bundle {bundlePath}");
            }

            BundleAssetHelper.UnloadDeferred(bundle);
            cached = LoadInto(bundle, name, type, key, bundlePath);
        }

        cached?.Retain();
        return cached;
    }
}
