using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What lies under a point or a finger, where points lie on rectangles, and sizes that layouts would give.
/// </summary>
public static partial class UIUtil
{
    /// <summary>Anchor and pivot of everything that is centred.</summary>
    public static Vector2 CenterAnchor = new(0.5f);

    /// <summary>Inactive descendants too.</summary>
    public static void SetLayerRecursive(SceneObject target, int layer)
    {
        target.Layer = layer;
        for (var i = 0; i < target.Transform.ChildCount; i++)
            SetLayerRecursive(target.Transform.GetChild(i).SceneObject, layer);
    }

    public static Vector3 WorldToUIWorldPoint(Camera camera, UiRect rect, Vector3 worldPoint) =>
        ScreenToUIWorldPoint(camera, rect, camera.WorldToScreen(worldPoint));

    public static Vector3 WorldToUILocalPoint(Camera camera, UiRect rect, Vector3 worldPoint) =>
        ScreenToUILocalPoint(camera, rect, camera.WorldToScreen(worldPoint));

    /// <summary>Zero when the point meets the rectangle's plane nowhere. Its z does not count.</summary>
    public static Vector3 ScreenToUIWorldPoint(Camera? camera, UiRect rect, Vector3 screenPoint)
    {
        ArgumentNullException.ThrowIfNull(rect);
        return UiRectUtility.ScreenToWorld(rect, Flat(screenPoint), camera, out var point) ? point : Vector3.Zero;
    }

    /// <summary>Zero when the point meets the rectangle's plane nowhere. Its z does not count.</summary>
    public static Vector3 ScreenToUILocalPoint(Camera? camera, UiRect rect, Vector3 screenPoint)
    {
        ArgumentNullException.ThrowIfNull(rect);
        return UiRectUtility.ScreenToLocal(rect, Flat(screenPoint), camera, out var point)
            ? new Vector3(point, 0)
            : Vector3.Zero;
    }

    /// <param name="screenPoint">Its z is the distance from the camera.</param>
    public static Vector3 ScreenToWorldPoint(Camera camera, Vector3 screenPoint) => camera.ScreenToWorld(screenPoint);

    public static void SetRaycastTarget(MaskableGraphic graphic, bool isTarget) => graphic.RaycastTarget = isTarget;

    public static void SimulateClick(SceneObject target) => 
        PassedEvent.Click.Send(target, new PointerEvent(EventSystem.Current));

    public static void SimulateClickAndSubmit(SceneObject target)
    {
        var pointer = new PointerEvent(EventSystem.Current);
        PassedEvent.Click.Send(target, pointer);
        PassedEvent.Submit.Send(target, pointer);
    }

    public static float GetPreferredWidth(UILib.Text text) => text.PreferredWidth;

    public static float GetPreferredHeight(UILib.Text text) => text.PreferredHeight;

    /// <summary>
    /// The size that the fitter would give, after a new layout. An axis that it leaves free gets the preferred one.
    /// </summary>
    public static Vector2 GetFittedSize(UiRect rect, UILib.ContentSizeFitter fitter)
    {
        UiLayout.RebuildNow(rect);
        return new Vector2(
            FittedSize(rect, UiAxis.Horizontal, fitter.HorizontalFit),
            FittedSize(rect, UiAxis.Vertical, fitter.VerticalFit));
    }

    public static void RebuildLayout(UiRect rect) => UiLayout.RebuildNow(rect);

    public static void UpdateCanvases() => Canvas.UpdateAll();

    /// <summary>What the first finger touches; none without a finger.</summary>
    public static SceneObject? GetTouchedObject() => TouchHits() is [var first, ..] ? first.SceneObject : null;

    public static bool IsTouchOverUI() =>
        Input.TouchCount > 0 && EventSystem.Current is { } events && events.IsPointerOver(Input.GetTouch(0).FingerId);

    public static bool IsTouchOverNothing() => TouchHits().Count == 0;

    /// <summary>Everything at a point of the screen, the first in front.</summary>
    public static List<UiRaycastHit> RaycastAll(Vector2 screenPoint)
    {
        var hits = new List<UiRaycastHit>();
        if (EventSystem.Current is { } events)
            events.RayCastAll(new PointerEvent(events) { Position = screenPoint }, hits);
        return hits;
    }

    public static bool IsScreenPointInRect(Camera? camera, UiRect rect, Vector3 screenPoint)
    {
        ArgumentNullException.ThrowIfNull(rect);
        return UiRectUtility.Contains(rect, Flat(screenPoint), camera);
    }

    /// <summary>Covers the parent.</summary>
    public static void Stretch(UiRect rect)
    {
        rect.AnchoredPosition3D = Vector3.Zero;
        rect.LocalScale = Vector3.One;
        (rect.OffsetMin, rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        rect.SizeDelta = Vector2.Zero;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        rect.Pivot = CenterAnchor;
    }

    public static void CenterAtReferenceSize(UiRect rect)
    {
        rect.AnchoredPosition3D = Vector3.Zero;
        rect.LocalScale = Vector3.One;
        (rect.OffsetMin, rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        rect.SizeDelta = UIConstants.ReferenceResolution;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (CenterAnchor, CenterAnchor, CenterAnchor);
    }

    public static Rect EmptyRect() => default;

    public static string GetStackTrace() => Environment.StackTrace;

    /// <summary>-1 without a finger on the screen.</summary>
    public static int LastTouchIndex() => Input.TouchCount - 1;

    public static Vector3 GetTouchPosition(int index = 0) => new(Input.GetTouch(index).Position, 0);

    /// <summary>How much narrower the screen is than the reference; 1 when it is not.</summary>
    internal static float ScreenAspectFactor() => Math.Min(LiveAspect / UIConstants.ReferenceAspect, 1);

    /// <summary>Pixels of the present screen for one unit of the UI.</summary>
    internal static float UIScaleFactor() => UIConstants.ReferenceAspect <= LiveAspect
        ? Screen.Height / UIConstants.ReferenceResolution.Y
        : Screen.Width / UIConstants.ReferenceResolution.X;

    static float LiveAspect => (float)Screen.Width / Screen.Height;

    static Vector2 Flat(Vector3 point) => new(point.X, point.Y);

    static float FittedSize(UiRect rect, UiAxis axis, FitMode fit) =>
        fit == FitMode.Minimum ? UiLayout.MinSize(rect, axis) : UiLayout.PreferredSize(rect, axis);

    static List<UiRaycastHit> TouchHits() => Input.TouchCount > 0 ? RaycastAll(Input.GetTouch(0).Position) : [];
}
