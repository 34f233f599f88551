/*
 * Gives UI tests a fresh runtime with one canvas, and helpers that build rectangles below it and
 * read their place. The constructor runs before that of a derived class, so Root is ready there,
 * and Dispose resets the runtime again.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>An empty world with one canvas of 1280 x 720 over the screen.</summary>
public abstract class UiWorld : IDisposable
{
    protected UiWorld()
    {
        Runtime.Reset();
        Runtime.Current.Rendering.ScreenSize = (1280, 720);
        Root = (Canvas)new SceneObject("Canvas").AddComponent(typeof(Canvas));
        Root.RenderMode = CanvasRenderMode.OverScreen;
    }

    internal Canvas Root { get; }

    public void Dispose() => Runtime.Reset();

    internal static UiRect Below(Component parent, string name, params Type[] types)
    {
        var child = new SceneObject(name, typeof(UiRect));
        // The parent is set before the other components are added, so they join an object that
        // already has its place in the tree.
        child.Transform.SetParent(parent.Transform, false);
        foreach (var type in types)
            child.AddComponent(type);
        return (UiRect)child.Transform;
    }

    internal static UiRect Below(Component parent, string name, float width, float height, params Type[] types)
    {
        var rect = Below(parent, name, types);
        // SizeDelta is the size only while both anchors coincide; with anchors apart it is added
        // to their span.
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }

    /// <summary>
    /// Returns the first component that is a T or derives from it, and throws rather than return
    /// null.
    /// </summary>
    internal static T Get<T>(Component component) where T : Component
    {
        foreach (var part in component.SceneObject.Parts)
            if (part is T match)
                return match;
        throw new InvalidOperationException($"{component.Name} has no {typeof(T).Name}");
    }

    /// <summary>
    /// Place in the parent as x, y of the upper left corner, width and height, all counted as a layout does.
    /// </summary>
    internal static (float X, float Y, float Width, float Height) Placed(UiRect rect)
    {
        var parent = rect.ParentRect!.Rect;
        // LocalPosition is the pivot's place, and Rect counts from the pivot. A 100 x 50 child in
        // the middle of 400 x 200 has its corner at (-50, 25), which gives x 150 and y 75.
        var corner = rect.LocalPosition + new Vector3(rect.Rect.X, rect.Rect.MaxY, 0);
        var (x, y) = (corner.X - parent.X, parent.MaxY - corner.Y);
        return (Round(x), Round(y), Round(rect.Rect.Width), Round(rect.Rect.Height));
    }

    /// <summary>
    /// Adding 0f turns the negative zero that rounding -0.001 leaves into a plain zero.
    /// </summary>
    static float Round(float value) => MathF.Round(value, 2) + 0f;
}
