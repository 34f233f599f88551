/*
 * Finds the graphics of one canvas under the pointer and appends them as hits to a list shared
 * with other raycasters. RayCast turns the pointer into a ray, asks how far it gets before a
 * collider stops it, lets Find collect the candidates, and drops those that are reversed, behind
 * the camera or blocked. EventSystem.RayCastAll then sorts the hits of all raycasters, using the
 * priorities and distance given here.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// All has the bits of Flat and Solid together: 1 | 2 = 3.
/// </summary>
public enum BlockingObjects
{
    None = 0,
    Flat = 1,
    Solid = 2,
    All = 3,
}

/// <summary>Lets the pointer hit the graphics of the canvas on its object.</summary>
public class CanvasRaycaster : UiRaycaster
{
    /// <summary>
    /// Used again by each cast to spare a new list; filled by Find and emptied when RayCast ends.
    /// </summary>
    readonly List<Graphic> found = [];

    public override void RayCast(PointerEvent? pointer, List<UiRaycastHit>? into)
    {
        if (pointer == null || into == null || OwnRect?.OwnCanvas is not { IsShown: true } canvas)
            return;
        var camera = EventCamera;
        if (!IsOnScreen(camera, pointer.Position))
            return;

        // Rounding could put the edge of the outermost pixels beside a canvas that fills the window.
        var middle = pointer.Position + new Vector2(0.5f);
        var ray = UiRectUtility.ScreenToRay(camera, middle);
        var farthest = Blocked(ray, canvas);
        canvas.Sorter.Number();
        Find(canvas, ray, camera, middle);
        foreach (var graphic in found)
        {
            var forward = Vector3.Transform(Vector3.UnitZ, graphic.UiRect.Rotation);
            var view = camera == null ? Vector3.UnitZ : camera.Transform.Forward;
            // Zero is edge-on and counts as reversed. Over the screen the view is +Z, so a graphic
            // turned by 180 degrees about Y gives -1 and is passed over.
            if (IgnoreReversed && Vector3.Dot(view, forward) <= 0)
                continue;
            var slope = Vector3.Dot(forward, ray.Direction);
            // Where the ray cuts the plane of the graphic: from the origin along +Z, a graphic
            // facing the same way at z = 5 gives 5 / 1 = 5. A ray parallel to the plane has slope
            // 0 and must not divide.
            var distance = camera == null || slope == 0
                ? 0
                : Vector3.Dot(forward, graphic.UiRect.Position - ray.Origin) / slope;
            // Negative lies behind the start of the ray. At equal distance the collider wins.
            if (distance < 0 || distance >= farthest)
                continue;
            into.Add(new UiRaycastHit
            {
                Raycaster = this,
                SceneObject = graphic.SceneObject,
                Distance = distance,
                Index = into.Count,
                Depth = graphic.Depth,
                SortingLayer = canvas.SortingLayerId,
                SortingOrder = canvas.Sorter.SortingOrder,
                ScreenPosition = pointer.Position,
                WorldPosition = ray.PointAt(distance),
                WorldNormal = -forward,
            });
        }

        found.Clear();
    }

    public override int SortPriority =>
        OwnRect?.OwnCanvas is { IsOverScreen: true } canvas ? canvas.Sorter.SortingOrder : base.SortPriority;

    public override int RenderPriority =>
        OwnRect?.OwnCanvas is { IsOverScreen: true } canvas ? canvas.RenderOrder : base.RenderPriority;

    internal override float SortingDistance =>
        OwnRect?.OwnCanvas?.Sorter.DistanceFrom(EventCamera) ?? base.SortingDistance;

    /// <summary>Graphics that the pointer sees from behind take no hits.</summary>
    [Stored]
    public bool IgnoreReversed { get; set; } = true;

    /// <summary>Which colliders between the camera and a graphic keep the pointer off.</summary>
    [Stored]
    public BlockingObjects BlockingObjects { get; set; }

    /// <summary>
    /// Null for a canvas over the screen, which EventSystem sorts before those with a camera.
    /// </summary>
    public override Camera? EventCamera => OwnRect?.OwnCanvas is { IsOverScreen: false } canvas
        ? canvas.Camera ?? Camera.Main
        : null;

    private protected override void OnAttached() => RequireRect();

    static bool IsOnScreen(Camera? camera, Vector2 position)
    {
        if (camera != null)
            return camera.PixelRect.Contains(position);
        var (width, height) = Runtime.Current.Rendering.ScreenSize;
        return new Rect(0, 0, width, height).Contains(position);
    }

    /// <summary>
    /// Infinity stands for an open view, so that the distance test in RayCast lets everything
    /// through.
    /// </summary>
    float Blocked(Ray ray, Canvas canvas) => BlockingObjects == BlockingObjects.None || canvas.IsOverScreen
        ? float.PositiveInfinity
        : Runtime.Current.Canvases.NearestCollider?.Invoke(ray, BlockingObjects) ?? float.PositiveInfinity;

    /// <summary>Front to back.</summary>
    void Find(Canvas canvas, Ray ray, Camera? camera, Vector2 position)
    {
        found.Clear();
        var graphics = canvas.HitList;
        for (var i = 0; i < graphics.Count; i++)
        {
            var graphic = graphics[i];
            // The cheap tests come first, and Contains needs the point that Meets has found. The
            // graphic's own RayCast is asked last, only for those that pass the rest.
            if (graphic.RaycastTarget && graphic.Depth >= 0 && !graphic.CanvasRenderer.IsCulled
                && UiRectUtility.Meets(graphic.UiRect, ray, out var point) && graphic.UiRect.Rect.Contains(point)
                && Accepts(graphic, position, camera))
                found.Add(graphic);
        }

        found.Sort(static (a, b) => b.Depth.CompareTo(a.Depth));
    }

    /// <summary>
    /// A graphic that throws is logged and counts as not hit, so the others can still be.
    /// </summary>
    static bool Accepts(Graphic graphic, Vector2 position, Camera? camera)
    {
        try
        {
            return graphic.RayCast(position, camera);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, graphic);
            return false;
        }
    }
}
