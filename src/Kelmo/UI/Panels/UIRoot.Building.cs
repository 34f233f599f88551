/*
 * Creates the object tree of the UI: a root that outlives scene loads, a camera, a main canvas
 * with its scaler, the event system, and below the canvas one nested canvas per layer. Build runs
 * from the outside in, since the canvas needs the camera and the layers need the canvas, and keeps
 * the results in fields. PreviewRig uses the camera and scaler factories too, so changes to them
 * also reach previews.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// The objects that the UI consists of.
public sealed partial class UIRoot
{
    const int DragThreshold = 5;

    /// <summary>
    /// The index is the layer's number, so the order here decides what each layer is called; there
    /// must be at least LayerCount entries, or MakeLayer runs past the end.
    /// </summary>
    static readonly string[] LayerUses =
    [
        UILayerNames.UILowest, UILayerNames.UIBottom, UILayerNames.UINormal, UILayerNames.UITop,
        UILayerNames.UIFullScreen, UILayerNames.UIHighest, UILayerNames.UIPopup, UILayerNames.UILoading,
        UILayerNames.UITips, UILayerNames.UISystem,
    ];

    readonly Canvas?[] layerCanvases = new Canvas?[LayerCount];
    Camera? camera;
    Canvas? canvas;
    CanvasScaler? scaler;

    void Build()
    {
        if (canvas != null)
            ClientLog.Warning("The UI is built a second time; what it had before stays");
        var root = new SceneObject("UI");
        // Puts the root at (1000, 1000, 0). Children are attached with their local values kept, so
        // they follow it there.
        root.Transform.Position = new Vector3(UIConstants.RootPosition, 0);
        EngineObject.Keep(root);
        camera = MakeCamera(Below(Below(root, "Camera"), "UI Camera"));
        var canvasHolder = Below(root, "Canvas");
        canvas = MakeCanvas(Below(canvasHolder, "UI Canvas"), camera);
        scaler = MakeScaler(canvas);
        var events = Below(canvasHolder, "Events").AddComponent<EventSystem>();
        (events.DragThreshold, events.SendsNavigation) = (DragThreshold, true);
        events.SceneObject.AddComponent<StandardInputModule>();
        // Has to run before the loop: it covers everything below the root and would overwrite the
        // render layer that MakeLayer gives each layer.
        UIUtil.SetLayerRecursive(root, UIConstants.UILayer);
        for (var layer = 0; layer < LayerCount; layer++)
            layerCanvases[layer] = MakeLayer(canvas, layer);
    }

    static SceneObject Below(SceneObject parent, string name)
    {
        var target = new SceneObject(name);
        target.Transform.SetParent(parent.Transform, false);
        return target;
    }

    /// <summary>Draws the UI over what the world's cameras have drawn.</summary>
    internal static Camera MakeCamera(SceneObject target)
    {
        var camera = target.AddComponent<Camera>();
        (camera.ClearMode, camera.CullingMask) = (ClearMode.Depth, UIConstants.UICameraMask);
        // Depth 100 comes after the model cameras' 90. The orthographic size is 720 * 0.5 / 100 =
        // 3.6, so the camera sees 7.2 units from bottom to top.
        camera.Depth = UIConstants.CameraDepth;
        (camera.Orthographic, camera.OrthographicSize) = (true, UIConstants.CameraOrthoSize);
        (camera.NearClip, camera.FarClip) = (UIConstants.CameraNear, UIConstants.CameraFar);
        (camera.OcclusionCulling, camera.AllowHdr, camera.AllowMultisample) = (false, false, false);
        return camera;
    }

    static Canvas MakeCanvas(SceneObject target, Camera camera)
    {
        var canvas = target.AddComponent<Canvas>();
        (canvas.RenderMode, canvas.Camera) = (CanvasRenderMode.BeforeCamera, camera);
        canvas.PlaneDistance = UIConstants.PlaneDistance;
        (canvas.PixelPerfect, canvas.ExtraChannels) = (false, CanvasChannels.None);
        (canvas.SortingLayerName, canvas.SortingOrder) = (SortingLayerOf(0), UIConstants.BaseSortingOrder);
        AddRaycaster(target);
        return canvas;
    }

    internal static CanvasScaler MakeScaler(Canvas canvas)
    {
        var scaler = canvas.SceneObject.AddComponent<CanvasScaler>();
        scaler.ReferenceResolution = UIConstants.ReferenceResolution;
        scaler.ReferencePixelsPerUnit = UIConstants.PixelsPerUnit;
        scaler.MatchMode = (ScreenMatchMode)UIConstants.ScreenMatchMode;
        scaler.ScaleMode = CanvasScaleMode.WithScreenSize;
        return scaler;
    }

    static CanvasRaycaster AddRaycaster(SceneObject target)
    {
        // Reuses a raycaster that is there already, so the object does not get a second one.
        var raycaster = target.FindOrAdd<CanvasRaycaster>();
        (raycaster.IgnoreReversed, raycaster.BlockingObjects) = (true, BlockingObjects.All);
        return raycaster;
    }

    /// <summary>
    /// Layer 3, for example, becomes the object "3 UITop" with sorting layer UI3, sorting order 0 +
    /// 3 * 100 = 300 and render layer LayerUI3. Orders 301 to 399 stay free for what lies on it.
    /// Without OverrideSorting the nested canvas would sort with its parent.
    /// </summary>
    static Canvas MakeLayer(Canvas above, int layer)
    {
        var target = Below(above.SceneObject, $"{layer} {LayerUses[layer]}");
        UIUtil.Stretch(target.AddComponent<UiRect>());
        var canvas = target.AddComponent<Canvas>();
        (canvas.OverrideSorting, canvas.PixelPerfect, canvas.ExtraChannels) = (true, false, CanvasChannels.None);
        (canvas.SortingLayerName, canvas.SortingOrder) =
            (SortingLayerOf(layer), UIConstants.BaseSortingOrder + layer * UIConstants.LayerOrderStep);
        AddRaycaster(target);
        UIUtil.SetLayerRecursive(target, ProjectLayers.Number($"LayerUI{layer}"));
        return canvas;
    }

    /// <summary>
    /// Names a sorting layer, which is not the render layer LayerUI0, LayerUI1 and so on that
    /// camera masks use.
    /// </summary>
    static string SortingLayerOf(int layer) => $"UI{layer}";
}
