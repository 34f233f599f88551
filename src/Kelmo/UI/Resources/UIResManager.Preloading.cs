using Kelmo.Lua;

namespace Kelmo;

// What scripts want in memory before it is shown. It stays there.
public sealed partial class UIResManager
{
    readonly List<UIPreloadGroup> preloadGroups = [];

    /// <summary>
    /// Templates that are in, and what is still missing on them: atlases, folders of textures, fonts.
    /// </summary>
    readonly Dictionary<string, HashSet<(UIResKind Kind, string Name)>> missingParts = new(StringComparer.Ordinal);

    int lastGroup;

    /// <summary>Loads a whole bundle when nothing else is to be done, and keeps it.</summary>
    public void PreloadBundle(string bundlePath)
    {
        PathGuard.Check(bundlePath);
        if (Find(bundlePath) is { } cached)
            cached.Retain();
        else
            LoadBundle(bundlePath, DownloadPriority.DownloadPRI_VeryLow, OnBundlePreloaded);
    }

    public void PreloadTemplate(string path) => RequestTemplate(null, path);

    public void PreloadAtlas(string atlasName) => RequestSprite(null, null, atlasName, "", null);

    public void PreloadTexture(string folder, string textureName) =>
        RequestTexture(null, null, folder, textureName, null);

    public void PreloadStaticFont(string fontName) => RequestStaticFont(null, null, fontName, null);

    public void PreloadDynamicFont(string fontName) => GetFont(fontName);

    /// <summary>Loads templates with all pictures and fonts on them.</summary>
    /// <param name="function">Gets the number that this returns: at once when everything is in memory already.</param>
    public int PreloadTemplateGroup(string[] paths, LuaFunctionRef? function)
    {
        var group = new UIPreloadGroup(++lastGroup, paths, function);
        if (group.Missing.Count < paths.Length)
            throw new ArgumentException("a template is named twice", nameof(paths));
        preloadGroups.Add(group);
        foreach (var path in paths)
            RequestTemplate(null, path, null, OnGroupTemplateLoaded);
        FinishIfComplete(group);
        return group.Id;
    }

    public void DownloadFiles(
        string[] paths, DownloadPriority priority, LuaFunctionRef? started, LuaFunctionRef? fileFailed,
        LuaFunctionRef? completed) =>
        DownloadManager.Current.DownloadBatchForLua(paths, priority, started, fileFailed, completed);

    /// <summary>A bundle that came keeps its batch, and so itself.</summary>
    void OnBundlePreloaded(LoadBatch batch, string bundlePath)
    {
        if (Hold(batch, bundlePath) != null)
            batch.Hold();
    }

    void OnGroupTemplateLoaded(UIResRequest request)
    {
        var references = new ViewReferences((Engine.SceneObject)request.asset!);
        var missing = missingParts[request.key] =
        [
            .. references.Sprites.Select(static sprite => (UIResKind.UIAtlas, sprite.atlasName ?? "")),
            .. references.Textures.Select(static texture => (UIResKind.Texture, texture.dirName ?? "")),
            .. references.StaticFonts.Select(static font => (UIResKind.StaticFont, font.fontName ?? "")),
        ];
        foreach (var sprite in references.Sprites)
            RequestSprite(null, null, sprite.atlasName ?? "", sprite.spriteName ?? "", null, null, OnGroupPartLoaded);
        foreach (var texture in references.Textures)
            RequestTexture(null, null, texture.dirName ?? "", texture.textureName ?? "", null, null, OnGroupPartLoaded);
        foreach (var font in references.StaticFonts)
            RequestStaticFont(null, null, font.fontName ?? "", null, null, OnGroupPartLoaded);
        if (missing.Count == 0)
            MarkPreloaded(request.key);
    }

    void OnGroupPartLoaded(UIResRequest request)
    {
        foreach (var (path, missing) in missingParts.ToArray())
            if (missing.Remove((request.kind, request.firstName)) && missing.Count == 0)
                MarkPreloaded(path);
    }

    /// <summary>No group waits for what cannot be had.</summary>
    void LeaveOutOfGroups(UIResRequest request)
    {
        if (request.kind == UIResKind.UIPrefab)
            MarkPreloaded(request.key);
        else
            OnGroupPartLoaded(request);
    }

    void MarkPreloaded(string path)
    {
        missingParts.Remove(path);

        // The functions may open new groups.
        foreach (var group in preloadGroups.ToArray())
            if (group.Missing.Remove(path))
                FinishIfComplete(group);
    }

    void FinishIfComplete(UIPreloadGroup group)
    {
        if (group.Missing.Count > 0 || !preloadGroups.Remove(group))
            return;
        try
        {
            group.Function.RunOnce(group.Id);
        }
        catch (LuaScriptError error)
        {
            // Other groups may wait for the same template.
            ClientLog.Error("After preloading the group {0}: {1}", group.Id, error);
        }
    }
}
