using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Changes rectangles with plain numbers.</summary>
public static class UIRectTransformUtil
{
    public static void SetName(UiRect target, string name) => target.Name = name;

    public static void SetActive(UiRect target, bool active) => target.SceneObject.SetActive(active);

    /// <summary>None when there is no such path below the object.</summary>
    public static SceneObject? FindChild(UiRect target, string path) => UITransformUtil.FindChild(target, path);

    /// <summary>Keeps the place against the parent, not the one in the world.</summary>
    public static void SetParent(UiRect target, SceneObject parent) => 
        UITransformUtil.SetParent(target, parent);

    public static void SetPositionXY(UiRect target, float x, float y) => SetPosition(target, x, y, 0);

    public static void SetPosition(UiRect target, float x, float y, float z) =>
        target.Position = new Vector3(x, y, z);

    public static void SetLocalPositionXY(UiRect target, float x, float y) => SetLocalPosition(target, x, y, 0);

    public static void SetLocalPosition(UiRect target, float x, float y, float z) =>
        target.LocalPosition = new Vector3(x, y, z);

    public static void SetLocalEulerAngles(UiRect target, float x, float y, float z) =>
        target.LocalEulerAngles = new Vector3(x, y, z);

    public static void SetLocalScale(UiRect target, float x, float y, float z) =>
        target.LocalScale = new Vector3(x, y, z);

    public static void SetOffsetMax(UiRect target, float x, float y) => target.OffsetMax = new Vector2(x, y);

    public static void SetOffsetMin(UiRect target, float x, float y) => target.OffsetMin = new Vector2(x, y);

    public static void SetSizeDelta(UiRect target, float width, float height) =>
        target.SizeDelta = new Vector2(width, height);

    public static void SetAnchoredPosition(UiRect target, float x, float y) =>
        target.AnchoredPosition = new Vector2(x, y);

    public static void SetAnchoredPosition3D(UiRect target, float x, float y, float z) =>
        target.AnchoredPosition3D = new Vector3(x, y, z);

    public static void SetAnchorMax(UiRect target, float x, float y) => target.AnchorMax = new Vector2(x, y);

    public static void SetAnchorMin(UiRect target, float x, float y) => target.AnchorMin = new Vector2(x, y);

    /// <summary>
    /// Ties the rectangle to an edge of its parent. The width counts along that edge's axis, whichever it is.
    /// </summary>
    public static void SetInsetKeepWidth(UiRect target, UiEdge edge, float inset) =>
        target.SetInset(edge, inset, target.SizeDelta.X);

    /// <summary>The same with the height.</summary>
    public static void SetInsetKeepHeight(UiRect target, UiEdge edge, float inset) =>
        target.SetInset(edge, inset, target.SizeDelta.Y);

    /// <summary>To the centre anchor of the parent, with the size that is left.</summary>
    public static void ResetToCenter(UiRect target)
    {
        target.AnchoredPosition3D = Vector3.Zero;
        (target.OffsetMin, target.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        (target.AnchorMin, target.AnchorMax) = (UIUtil.CenterAnchor, UIUtil.CenterAnchor);
    }

    /// <summary>Covers the parent.</summary>
    public static void ResetToZero(UiRect target)
    {
        target.AnchoredPosition3D = Vector3.Zero;
        target.SizeDelta = Vector2.Zero;
        (target.OffsetMin, target.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        (target.AnchorMin, target.AnchorMax) = (Vector2.Zero, Vector2.One);
    }

    public static void SetWidth(UiRect target, float width) => target.SetSize(UiAxis.Horizontal, width);

    public static void SetHeight(UiRect target, float height) => target.SetSize(UiAxis.Vertical, height);
}
