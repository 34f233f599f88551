using System.Globalization;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A window whose behaviour is a script's table. Loads its view and the pictures on it, and tells the table how far it
/// is.
/// </summary>
public sealed partial class UIPanel
{
    const int NoLayer = 99;
    const string PanelKey = "panel";
    const string ReloadFunction = "OnReload";
    const string ResourcesFunction = "OnResourcesLoaded";
    const string LoadedFunction = "OnLoaded";
    const string LateFrameFunction = "OnLateFrame";

    /// <summary>On its layer's list, from which closing takes it.</summary>
    public bool isLayered;

    /// <summary>Folder and name of the view.</summary>
    public string? viewPath;

    public LuaTableRef? scriptTable;

    /// <summary>Gets the objects that the view binds.</summary>
    public LuaTableRef? viewTable;

    /// <summary>What was loaded for the panel stays in memory.</summary>
    public bool isResident;

    /// <summary>The same.</summary>
    public bool isCached;

    public int panelLayer = NoLayer;
    public SceneObject? viewObject;
    public UILib.UIViewer? viewer;
    public Canvas? panelCanvas;

    /// <summary>Sorting orders that the panel's own content needs above its canvas.</summary>
    public int orderSpan;

    public CanvasRaycaster? panelRaycaster;
    public bool isLoading;
    public bool viewArrived;
    public bool isLoaded;

    /// <summary>Pictures and fonts that the panel waits for before it counts as loaded.</summary>
    public int expectedLoads;

    public int finishedLoads;

    /// <summary>By the number of the object whose pictures are loaded together.</summary>
    public Dictionary<int, GroupLoad>? groupLoads = [];

    /// <summary>Shown as soon as the view has come; pictures follow.</summary>
    public bool progressive;

    /// <summary>The last number given to a request.</summary>
    public int requestSerial;

    public UIPanel(LuaTableRef? table)
    {
        scriptTable = table ?? throw new ArgumentNullException(nameof(table), "a panel needs a table");
        isLayered = Flag(table, nameof(isLayered)) ?? throw Missing(nameof(isLayered));
        isResident = Flag(table, nameof(isResident)) ?? throw Missing(nameof(isResident));
        viewPath = table[nameof(viewPath)] switch
        {
            null => throw Missing(nameof(viewPath)),
            string path => path,
            var other => throw new ArgumentException($"{nameof(viewPath)} is the path of a view, not {other}"),
        };
        isCached = Flag(table, nameof(isCached)) ?? throw Missing(nameof(isCached));
        viewObject = table[nameof(viewObject)] as SceneObject;
        progressive = Flag(table, nameof(progressive)) ?? false;
        viewTable = table[nameof(viewTable)] as LuaTableRef;
    }

    internal bool IsClosed => resourceKeys == null;

    internal bool KeepsAssets => isResident || isCached;

    public int NextRequestSerial() => ++requestSerial;

    /// <summary>
    /// The object outlives scene loads from now on. The table gets the panel, the object and its rectangle.
    /// </summary>
    public void AttachView(SceneObject view)
    {
        viewObject = view;
        EngineObject.Keep(view);
        viewer = view.FindComponent<UILib.UIViewer>();
        if (scriptTable == null)
            return;
        scriptTable[PanelKey] = this;
        scriptTable[nameof(viewObject)] = view;
        scriptTable[nameof(Graphic.UiRect)] = view.Transform as UiRect;
    }

    public void SetLayerInfo(int layer, Canvas? canvas, CanvasRaycaster? raycaster, int span) =>
        (panelLayer, panelCanvas, panelRaycaster, orderSpan) = (layer, canvas, raycaster, span);

    public void Show() => Switch(true);

    public void Hide() => Switch(false);

    /// <summary>
    /// Ends the view and gives back what was loaded for it. What comes later is not taken; a second call changes nothing.
    /// </summary>
    public void ClosePanel()
    {
        if (resourceKeys is not { } keys)
            return;
        resourceKeys = null;
        EngineObject.Destroy(viewObject);
        if (ownView != viewObject)
            EngineObject.Destroy(ownView);
        UIResManager.Current.ReleaseAssets([.. keys]);
        foreach (var load in groupLoads?.Values.ToArray() ?? [])
            load.Function.Dispose();
        groupLoads?.Clear();
        scriptTable?.Dispose();
        viewTable?.Dispose();
        (scriptTable, viewTable, viewObject, ownView, viewer) = (null, null, null, null, null);
    }

    public LuaTableRef? GetViewTable() => viewTable;

    /// <summary>-1 without a canvas.</summary>
    public int GetSortingOrder() => panelCanvas.OrNull()?.SortingOrder ?? -1;

    /// <summary>Loads the view, in place of a present one.</summary>
    public void Load()
    {
        isLoading = true;
        if (viewObject != null)
            Tell(ReloadFunction);
        UIResManager.Current.Load(this, viewPath ?? "");
    }

    /// <summary>The function gets the template itself, of which it makes copies.</summary>
    public void LoadTemplate(string path, LuaFunctionRef? function)
    {
        if (LuaReference.IsSet(function))
            UIResManager.Current.RequestTemplate(this, path, function);
    }

    public void SetSprite(UILib.Image? image, string atlasName, string spriteName, SceneObject? group = null) =>
        UIResManager.Current.RequestSprite(this, image, atlasName, spriteName, null, group);

    /// <summary>The function gets the image, once the sprite is on it.</summary>
    public void SetSpriteWithCallback(
        UILib.Image? image, string atlasName, string spriteName, LuaFunctionRef? function) =>
        UIResManager.Current.RequestSprite(this, image, atlasName, spriteName, function);

    public void SetTexture(UILib.RawImage? image, string folder, string textureName, SceneObject? group = null) =>
        UIResManager.Current.RequestTexture(this, image, folder, textureName, null, group);

    /// <summary>The function gets the image, once the texture is on it.</summary>
    public void SetTextureWithCallback(
        UILib.RawImage? image, string folder, string textureName, LuaFunctionRef? function) =>
        UIResManager.Current.RequestTexture(this, image, folder, textureName, function);

    public void SetStaticFont(UILib.Text? text, string fontName, SceneObject? group = null) =>
        UIResManager.Current.RequestStaticFont(this, text, fontName, null, group);

    /// <summary>The function gets the text, once it has the font: at once when it has it already.</summary>
    public void SetStaticFontWithCallback(UILib.Text text, string fontName, LuaFunctionRef? function)
    {
        if (KeepsFont(text, fontName))
            function.RunOnce(text);
        else
            UIResManager.Current.RequestStaticFont(this, text, fontName, function);
    }

    public void SetDynamicFont(UILib.Text? text, string fontName) =>
        UIResManager.Current.ApplyDynamicFont(text, fontName, null);

    /// <summary>The function gets the text at once.</summary>
    public void SetDynamicFontWithCallback(UILib.Text text, string fontName, LuaFunctionRef? function)
    {
        if (KeepsFont(text, fontName))
            function.RunOnce(text);
        else
            UIResManager.Current.ApplyDynamicFont(text, fontName, function);
    }

    internal void NotifyLoaded() => Call(LoadedFunction);

    internal void NotifyLateFrame() => Call(LateFrameFunction);

    /// <summary>Whether the text has the font that is asked for. One on its way does not replace it any more.</summary>
    static bool KeepsFont(UILib.Text text, string fontName)
    {
        if (text.Font.OrNull()?.Name != fontName)
            return false;
        Wishes.End(text);
        return true;
    }

    static ArgumentException Missing(string key) => new($"the panel's table has no {key}");

    /// <summary>Texts count too, in any case and with blanks around them; numbers do not.</summary>
    static bool? Flag(LuaTableRef table, string key)
    {
        if (table[key] is not { } value)
            return null;
        return bool.TryParse(Convert.ToString(value, CultureInfo.InvariantCulture), out var flag)
            ? flag
            : throw new ArgumentException($"{key} is true or false, not {value}");
    }

    void Switch(bool isShown)
    {
        if (panelCanvas == null || panelRaycaster == null)
            throw new InvalidOperationException("the panel is on no layer yet");
        (panelCanvas.Enabled, panelRaycaster.Enabled) = (isShown, isShown);

        // Too early, but the canvas keeps what was said.
        if (!isLoaded)
            throw new InvalidOperationException("the panel has not been loaded yet");
    }

    /// <summary>Calls a function of the table, if it has one of that name.</summary>
    void Call(string name)
    {
        using var function = scriptTable?[name] as LuaFunctionRef;
        function.Run();
    }

    /// <summary>The same, where an error in the script may not stop what comes next.</summary>
    void Tell(string name)
    {
        try
        {
            Call(name);
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("{0} of the panel {1} failed: {2}", name, viewPath, error);
        }
    }

    /// <summary>Pictures that are loaded together, and who wants to hear when all have come.</summary>
    public sealed class GroupLoad(LuaFunctionRef function, int total)
    {
        public int Arrived { get; set; }

        public int Total => total;

        public LuaFunctionRef Function => function;
    }
}
