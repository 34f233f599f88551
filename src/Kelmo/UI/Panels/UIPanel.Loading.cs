using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// How the view and the pictures on it arrive.
public sealed partial class UIPanel
{
    /// <summary>A text that names it keeps the font that it has.</summary>
    internal const string OwnFont = "own";

    /// <summary>One use of each. None once the panel is closed.</summary>
    HashSet<string>? resourceKeys = [];

    SceneObject? ownView;

    /// <summary>Only while pictures follow the view: the numbers of the requests that have not come.</summary>
    HashSet<int>? waiting;

    /// <summary>Takes what a request has brought. Also for scripts that handle requests themselves.</summary>
    public void OnResourceLoaded(UIResRequest request)
    {
        if (resourceKeys == null)
            return;
        if (!resourceKeys.Add(request.key))
            UIResManager.Current.ReleaseAsset(request.key);
        try
        {
            if (request.kind == UIResKind.UIViewPrefab)
                TakeView((SceneObject)EngineObject.Copy(request.asset!));
            else if (request.kind == UIResKind.UIPrefab)
                request.callback.RunOnce(request.asset as SceneObject);
            else
                Fill(request);
        }
        finally
        {
            CountRequest(request);
        }
    }

    /// <summary>Loads all pictures and fonts that are named on an object and below it.</summary>
    /// <param name="function">Called when the last one has come. Never, when there is none.</param>
    public void LoadGroupReferences(SceneObject group, LuaFunctionRef? function = null)
    {
        if (IsClosed)
        {
            function?.Dispose();
            return;
        }

        var references = new ViewReferences(group);
        if (LuaReference.IsSet(function) && references.Count > 0)
        {
            groupLoads ??= [];
            if (groupLoads.ContainsKey(group.InstanceId()))
                throw new InvalidOperationException($"{group.Name} is being loaded already");
            groupLoads.Add(group.InstanceId(), new GroupLoad(function!, references.Count));
        }

        ApplyDynamicFonts(references);
        Request(references, group);
    }

    /// <summary>
    /// What cannot be loaded counts as arrived, so that nobody waits for it. A missing view gets a stand-in.
    /// </summary>
    internal void OnResourceMissing(UIResRequest request)
    {
        if (resourceKeys == null)
            return;
        if (request.kind == UIResKind.UIViewPrefab)
            TakeView(MissingView.Make(request.key));
        CountRequest(request);
    }

    void TakeView(SceneObject view)
    {
        EngineObject.Destroy(ownView);
        (viewArrived, isLoaded) = (true, false);
        ownView = view;
        AttachView(view);
        LoadViewReferences(new ViewReferences(view));
    }

    void LoadViewReferences(ViewReferences references)
    {
        // What is in the cache arrives within the requests: everything has to be counted before.
        (expectedLoads, finishedLoads) = (progressive ? 0 : references.Count, 0);
        if (progressive)
            waiting = [.. Enumerable.Range(requestSerial + 1, references.Count)];
        ApplyDynamicFonts(references);
        Request(references, null);
        if (expectedLoads > 0 || IsClosed)
            return;
        if (!progressive)
            Tell(ResourcesFunction);
        FinishLoading();
    }

    void ApplyDynamicFonts(ViewReferences references)
    {
        foreach (var font in references.DynamicFonts)
            if (font.fontName != OwnFont)
                SetDynamicFont(font.text, font.fontName ?? "");
    }

    void Request(ViewReferences references, SceneObject? group)
    {
        foreach (var sprite in references.Sprites)
            SetSprite(sprite.image, sprite.atlasName ?? "", sprite.spriteName ?? "", group);
        foreach (var texture in references.Textures)
            SetTexture(texture.rawImage, texture.dirName ?? "", texture.textureName ?? "", group);
        foreach (var font in references.StaticFonts)
            SetStaticFont(font.text, font.fontName ?? "", group);
    }

    void Fill(UIResRequest request)
    {
        if (request.Target is not { } target)
        {
            request.callback?.Dispose();
            return;
        }

        var isLatest = Wishes.Of(target).Fulfil(request.Wish);
        if (isLatest)
            SetAsset(target, request);
        if (isLatest || !progressive)
            request.callback.RunOnce(target);
        else
            request.callback?.Dispose();
    }

    static void SetAsset(Graphic target, UIResRequest request)
    {
        switch (target)
        {
            case UILib.Image image:
                var atlas = request.asset as UILib.UIAtlasHolder;
                UIComponentUtil.SetSprite(image, atlas.OrNull()?.GetSprite(request.secondName));
                break;
            case UILib.RawImage image:
                UIComponentUtil.SetTexture(image, request.asset as Texture);
                break;
            case UILib.Text text:
                text.Font = request.asset as Font;
                break;
        }
    }

    void CountRequest(UIResRequest request)
    {
        if (waiting != null && waiting.Remove(request.serial) && waiting.Count == 0)
            Tell(ResourcesFunction);
        if (viewArrived && !isLoaded && request.kind != UIResKind.UIViewPrefab && ++finishedLoads == expectedLoads)
        {
            Tell(ResourcesFunction);
            FinishLoading();
        }

        if (request.group is not { } group || groupLoads?.GetValueOrDefault(group.InstanceId()) is not { } load
            || ++load.Arrived < load.Total)
            return;
        groupLoads.Remove(group.InstanceId());
        load.Function.RunOnce();
    }

    void FinishLoading()
    {
        if (viewObject == null)
            return;
        (isLoaded, isLoading) = (true, false);
        Tell(LoadedFunction);
    }
}
