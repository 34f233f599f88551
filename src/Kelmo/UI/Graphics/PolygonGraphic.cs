/*
 * Gives an object an area that takes hits but draws nothing, shaped by the PolygonCollider2D found
 * on it. Both location tests end in IsInside, which turns the screen point into a world point and
 * asks the collider. The empty overrides drop requests to rebuild and add no corners.
 */
using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>Draws nothing and takes hits only inside the polygon on its object.</summary>
public class PolygonGraphic : Kelmo.Engine.Image, ILocationFilter
{
    PolygonCollider2D? polygon;

    public override void MarkMaterialDirty()
    {
    }

    public override void MarkVerticesDirty()
    {
    }

    /// <summary>For scripts, which hear what is missing. Pointers just pass.</summary>
    public override bool IsLocationValid(Vector2 screenPoint, Camera? camera)
    {
        ArgumentNullException.ThrowIfNull(camera);
        if (Polygon == null)
            throw new InvalidOperationException($"{Name} has no polygon to test the point against");
        return IsInside(screenPoint, camera, Polygon);
    }

    /// <summary>
    /// Calls through ILocationFilter land here and get false without a camera or polygon, where the
    /// public method throws.
    /// </summary>
    bool ILocationFilter.IsLocationValid(Vector2 screenPoint, Camera? camera) =>
        camera != null && Polygon != null && IsInside(screenPoint, camera, Polygon);

    protected override void FillMesh(VertexStream stream)
    {
    }

    PolygonCollider2D? Polygon
    {
        get
        {
            // Searches again on each read until a collider is found, then keeps it.
            if (polygon == null)
                polygon = SceneObject.FindComponent<PolygonCollider2D>();
            return polygon;
        }
    }

    static bool IsInside(Vector2 screenPoint, Camera camera, PolygonCollider2D polygon)
    {
        var point = camera.ScreenToWorld(new Vector3(screenPoint, 0));
        return polygon.Contains(new Vector2(point.X, point.Y));
    }
}
