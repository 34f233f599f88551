using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Owns the camera, the canvas and the ten layers of the UI, and opens, stacks and closes the panels on them.
/// </summary>
public sealed partial class UIRoot
{
    const int LayerCount = 10;

    readonly List<UIPanel>[] layerPanels = [.. Enumerable.Range(0, LayerCount).Select(static _ => new List<UIPanel>())];

    /// <summary>Each call builds everything anew; the panels of the layers stay on their lists.</summary>
    public void Init() => Build();

    public SceneObject? GetCameraObject() => camera.OrNull()?.SceneObject;

    /// <summary>The panel reaches the script through its table, once the view has come.</summary>
    public void OpenPanel(LuaTableRef table) => new UIPanel(table).Load();

    public void NotifyPanelLoaded(UIPanel panel) => panel.NotifyLoaded();

    public void ClosePanel(UIPanel? panel)
    {
        if (panel == null)
        {
            EngineLog.Write("There is no panel to close", LogKind.Error);
            return;
        }

        if (panel.isLayered)
            GetLayerPanels(panel.panelLayer)?.Remove(panel);
        panel.ClosePanel();
    }

    /// <summary>Hands the objects that the view binds to the panel's view table.</summary>
    public void BindPanelView(UIPanel panel)
    {
        if (panel.viewer != null && panel.viewTable != null)
            UILib.UIViewer.ExportToLua(panel.viewer.SceneObject, panel.viewTable);
    }

    public CanvasScaler? GetCanvasScaler() => scaler;

    public Canvas? GetCanvas() => canvas;

    public SceneObject? GetLayerObject(int layer) => GetLayerCanvas(layer).OrNull()?.SceneObject;

    public Canvas? GetLayerCanvas(int layer) => (uint)layer < LayerCount ? layerCanvases[layer] : null;

    public List<UIPanel>? GetLayerPanels(int layer) => (uint)layer < LayerCount ? layerPanels[layer] : null;

    /// <summary>
    /// Gives the panel's view a canvas in front of the layer's last panel. The view stays hidden and where it is in the
    /// tree: the script puts it below the layer's object and shows it.
    /// </summary>
    /// <param name="span">Sorting orders that the panel's own content needs above it.</param>
    public void SetLayerInfo(UIPanel panel, int layer, int span = 0)
    {
        if (GetLayerCanvas(layer).OrNull() is not { } layerCanvas)
            throw new ArgumentOutOfRangeException(nameof(layer), layer, "the UI has no such layer");
        var view = panel.viewObject.OrNull() ?? throw new InvalidOperationException("the panel has no view yet");

        // Everything on it wakes up; then it is hidden, since a canvas that is seen alone would take the screen's size.
        view.SetActive(true);
        view.SetActive(false);
        var panelCanvas = view.FindOrAdd<Canvas>();
        (panelCanvas.OverrideSorting, panelCanvas.PixelPerfect) = (true, false);
        (panelCanvas.SortingLayerName, panelCanvas.ExtraChannels) = (layerCanvas.SortingLayerName, CanvasChannels.None);
        var raycaster = AddRaycaster(view);
        GetLayerPanels(panel.panelLayer)?.Remove(panel);
        panel.SetLayerInfo(layer, panelCanvas, raycaster, span);

        // Panels that are closed without being layered stay on the list until here.
        var panels = layerPanels[layer];
        panels.RemoveAll(static other => other.IsClosed || other.panelCanvas == null);
        panelCanvas.SortingOrder = panels is [.., var last]
            ? last.GetSortingOrder() + last.orderSpan + 1
            : UIConstants.BaseSortingOrder + layer * UIConstants.LayerOrderStep;
        panels.Add(panel);
    }

    /// <summary>The panel's script hears of the end of the next frame in which the view is seen.</summary>
    public void AddLateFrameEvent(UIPanel panel)
    {
        var view = panel.viewObject.OrNull() ?? throw new InvalidOperationException("the panel has no view yet");
        view.AddComponent<UILateFrameEvent>().Panel = panel;
    }

    /// <summary>The asset stays in memory from now on.</summary>
    public void PinAsset(string key) => UIResManager.Current.PinAsset(key);

    /// <summary>Shared by all, and not built until somebody asks for it.</summary>
    public static UIRoot Current => ClientParts.Of<UIRoot>();
}
