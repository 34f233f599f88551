/*
 * Converts points between screen, world and rectangle space, measures rectangles in another
 * transform's space, flips or swaps their layout, and snaps points to whole pixels. Hit tests turn
 * a screen point into a ray with ScreenToRay and cut it with the rectangle's plane, in world space
 * for ScreenToWorld and in local space for Meets. The measuring methods multiply a world matrix by
 * the inverse of the target's. The class keeps no state, but MirrorLayout and SwapAxes write
 * through the rectangle's properties, so each write places it anew and may notify components.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Ways between the screen and rectangles. Without a camera, world units are pixels.</summary>
public static class UiRectUtility
{
    /// <summary>
    /// A null rectangle makes ScreenToLocal return false, so the right side is not reached with
    /// null.
    /// </summary>
    public static bool Contains(UiRect? rect, Vector2 screenPoint, Camera? camera = null) =>
        ScreenToLocal(rect, screenPoint, camera, out var point) && rect!.Rect.Contains(point);

    /// <summary>
    /// Where the screen point lies on the rectangle's plane. False when the plane is seen from its edge.
    /// </summary>
    public static bool ScreenToWorld(UiRect? rect, Vector2 screenPoint, Camera? camera, out Vector3 point)
    {
        point = Vector3.Zero;
        if (rect == null)
            return false;
        var ray = ScreenToRay(camera, screenPoint);
        var plane = Plane.Through(rect.Position, Vector3.Transform(-Vector3.UnitZ, rect.Rotation));
        // How fast the ray nears the plane per unit of its length. Close to 0 it runs alongside
        // the plane, and the division below would yield a huge or infinite distance.
        var speed = Vector3.Dot(plane.Normal, ray.Direction);
        if (Math.Abs(speed) < 1e-6f)
            return false;
        var distance = -plane.DistanceTo(ray.Origin) / speed;
        // The plane lies behind the start of the ray.
        if (distance < 0)
            return false;
        point = ray.PointAt(distance);
        return true;
    }

    public static bool ScreenToLocal(UiRect? rect, Vector2 screenPoint, Camera? camera, out Vector2 point)
    {
        // Stays zero on a miss, so callers must look at the result before they use the point.
        point = Vector2.Zero;
        return rect != null && Meets(rect, ScreenToRay(camera, screenPoint), out point);
    }

    /// <summary>Where a ray meets the rectangle's plane, in the rectangle's own space.</summary>
    internal static bool Meets(UiRect rect, Ray ray, out Vector2 point)
    {
        // In the rectangle's own space its plane is Z = 0, so the meeting point follows from the Z
        // parts alone.
        var toLocal = Maths.Invert(rect.Node.World);
        var origin = Vector3.Transform(ray.Origin, toLocal);
        var direction = Vector3.TransformNormal(ray.Direction, toLocal);
        // A direction Z of 0 does not throw here: it gives infinity or NaN, which the next test
        // rejects. An origin Z of -10000 with direction Z 1 gives 10000.
        var distance = -origin.Z / direction.Z;
        // The limit scales with the direction's length, because the inverse matrix also carries
        // the rectangle's scale.
        var isMet = distance >= 0 && Math.Abs(direction.Z) > 1e-6f * direction.Length();
        var place = isMet ? origin + direction * distance : Vector3.Zero;
        point = new Vector2(place.X, place.Y);
        return isMet;
    }

    /// <summary>
    /// Without a camera the ray starts at Z -10000 and runs towards positive Z, so a plane it would
    /// cross before that start is missed.
    /// </summary>
    public static Ray ScreenToRay(Camera? camera, Vector2 screenPoint) => camera == null
        ? new Ray(new Vector3(screenPoint, -10_000), Vector3.UnitZ)
        : camera.ScreenToRay(new Vector3(screenPoint, 0));

    public static Vector2 WorldToScreen(Camera? camera, Vector3 point)
    {
        var onScreen = camera == null ? point : camera.WorldToScreen(point);
        return new Vector2(onScreen.X, onScreen.Y);
    }

    /// <summary>Around all rectangles of the transform, in its own space.</summary>
    public static Bounds RelativeBounds(Transform transform) => RelativeBounds(transform, transform);

    /// <summary>Around all rectangles on and below the child, in the space of the transform.</summary>
    public static Bounds RelativeBounds(Transform transform, Transform child)
    {
        var toLocal = Maths.Invert(transform.Node.World);
        // Stays null until a rectangle is found; a branch without any yields the default bounds.
        Bounds? all = null;
        Include(child.Node);
        return all ?? default;

        void Include(Node node)
        {
            // A node without a rectangle adds nothing itself, but its children are still visited.
            // Inactive objects are not filtered out.
            if (node.Rect is { } rect)
            {
                var area = rect.Rect;
                var own = new Bounds(new Vector3(area.Centre, 0), new Vector3(area.Size, 0));
                var around = own.Transformed(node.World * toLocal);
                if (all is { } known)
                    around.Encapsulate(known);
                all = around;
            }

            foreach (var next in node.Children)
                Include(next);
        }
    }

    /// <summary>Around one rectangle alone, in the space of another.</summary>
    internal static Rect OwnBounds(UiRect space, UiRect rect) => Around(
        rect.Rect,
        rect.Node.IsWithin(space.Node)
            ? UiHierarchy.ToAncestor(rect.Node, space.Node)
            : rect.Node.World * Maths.Invert(space.Node.World));

    /// <summary>The smallest upright rectangle around an area after the matrix has moved it.</summary>
    internal static Rect Around(Rect area, in Matrix matrix)
    {
        // The infinite start values make the first corner set both limits.
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        // All four corners are needed, since a rotation can make any of them the outermost. A
        // square of side 2 turned by 45 degrees needs about 2.83 each way.
        ReadOnlySpan<Vector2> corners =
            [area.MinCorner, new(area.X, area.MaxY), area.MaxCorner, new(area.MaxX, area.Y)];
        foreach (var corner in corners)
        {
            var point = Vector2.Transform(corner, matrix);
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }

        return Rect.MinMax(min.X, min.Y, max.X, max.Y);
    }

    /// <summary>Turns left and right round, or top and bottom for axis 1.</summary>
    public static void MirrorLayout(UiRect? rect, int axis, bool keepPosition, bool recursive)
    {
        if (rect == null)
            return;
        // Goes over a copy, as the writes notify components that may change the child list.
        // Children are mirrored in full even when this rectangle keeps its position, and a child
        // without a rectangle ends its branch.
        if (recursive)
            foreach (var child in rect.Node.Children.ToArray())
                MirrorLayout(child.Rect, axis, false, true);
        var i = axis == 1 ? 1 : 0;
        rect.Pivot = With(rect.Pivot, i, 1 - rect.Pivot[i]);
        if (keepPosition)
            return;
        // Both anchors are read before either is written, as each new one comes from the old value
        // of the other: 0 and 0.25 become 0.75 and 1.
        var (min, max) = (rect.AnchorMin, rect.AnchorMax);
        rect.AnchoredPosition = With(rect.AnchoredPosition, i, -rect.AnchoredPosition[i]);
        rect.AnchorMin = With(min, i, 1 - max[i]);
        rect.AnchorMax = With(max, i, 1 - min[i]);
    }

    /// <summary>Makes columns of rows and rows of columns.</summary>
    public static void SwapAxes(UiRect? rect, bool keepPosition, bool recursive)
    {
        if (rect == null)
            return;
        // As in MirrorLayout, keepPosition holds for the top rectangle alone; those below also
        // swap position and anchors.
        if (recursive)
            foreach (var child in rect.Node.Children.ToArray())
                SwapAxes(child.Rect, false, true);
        rect.Pivot = Swapped(rect.Pivot);
        // Swapped even when the position is kept: (200, 50) becomes (50, 200).
        rect.SizeDelta = Swapped(rect.SizeDelta);
        if (keepPosition)
            return;
        rect.AnchoredPosition = Swapped(rect.AnchoredPosition);
        rect.AnchorMin = Swapped(rect.AnchorMin);
        rect.AnchorMax = Swapped(rect.AnchorMax);
    }

    /// <summary>The nearest point, in the space of the transform, that falls between two pixels.</summary>
    public static Vector2 PixelAdjustPoint(Vector2 point, Transform transform, Canvas canvas)
    {
        // A scale of 0 must not get past this point, since the rounding divides by it.
        if (canvas.RenderMode == CanvasRenderMode.InWorld || canvas.ScaleFactor <= 0)
            return point;
        var root = canvas.RootCanvas;
        var toRoot = transform.Node.World * Maths.Invert(root.Rect.Node.World);
        var corner = root.Rect.Rect.MinCorner;
        // Pixels are counted from the root canvas's lower left corner. At scale 2, a point 10.3
        // units from it lies at 20.6, rounds to 21 and comes back as 10.5. MathF.Round takes exact
        // halves to the even number.
        var pixels = (Vector2.Transform(point, toRoot) - corner) * canvas.ScaleFactor;
        var rounded = new Vector2(MathF.Round(pixels.X), MathF.Round(pixels.Y)) / canvas.ScaleFactor + corner;
        return Vector2.Transform(rounded, Maths.Invert(toRoot));
    }

    public static Rect PixelAdjustRect(UiRect rect, Canvas canvas)
    {
        // Each corner snaps by itself, so the size may change: at scale 1, edges at 0.4 and 10.6
        // from the root corner become 0 and 11.
        var min = PixelAdjustPoint(rect.Rect.MinCorner, rect, canvas);
        var max = PixelAdjustPoint(rect.Rect.MaxCorner, rect, canvas);
        return Rect.MinMax(min.X, min.Y, max.X, max.Y);
    }

    static Vector2 Swapped(Vector2 vector) => new(vector.Y, vector.X);

    static Vector2 With(Vector2 vector, int axis, float value)
    {
        // Changes the method's own copy, as Vector2 is a struct; callers have to assign the
        // result.
        vector[axis] = value;
        return vector;
    }
}
