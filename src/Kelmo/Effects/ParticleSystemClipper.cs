using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Cuts the particles on this object and below it to a rectangle of a panel, wherever that moves. Their shaders need a
/// variant that can do it: "Effect/Add Clipped" for "Effect/Add".
/// </summary>
public sealed class ParticleSystemClipper : ScriptComponent
{
    /// <summary>Objects with this in their name are left alone.</summary>
    const string FreeMarker = "_unclipped";

    static readonly int ClipRect = Shader.PropertyId("_ClipRect");
    static readonly int ClipEdge = Shader.PropertyId("_ClipEdge");

    /// <summary>Counts from the next <see cref="ClipTo"/> on.</summary>
    public UiRect? m_rectTrans;

    readonly List<Material> materials = [];

    /// <summary>Those of them that others show, too.</summary>
    readonly List<Material> shared = [];

    /// <summary>Those of the client in which it began, which it may outlive.</summary>
    readonly ClippedMaterials clipped = ClippedMaterials.Current;

    UiRect? area;
    Vector4 shown;

    /// <param name="isShared">Changes the materials for everybody who shows them, instead of copies, while this is there.</param>
    /// <param name="edge">Over how many units of the world particles fade at the edge.</param>
    public void ClipTo(UiRect? clipArea, bool isShared, float edge = 0)
    {
        if (clipArea == null)
            throw new ArgumentNullException(nameof(clipArea));
        m_rectTrans = area = clipArea;
        materials.RemoveAll(static material => material == null);

        // Before an effect plays, nothing of it is active.
        foreach (var system in this.ComponentsBelow<ParticleSystem>(inactive: true))
        {
            if (system.SceneObject.Name.Contains(FreeMarker, StringComparison.Ordinal)
                || system.FindComponent<ParticleRenderer>() is not { } renderer
                || (isShared ? renderer.SharedMaterial : renderer.Material).OrNull() is not { } material)
                continue;
            if (!materials.Contains(material))
                materials.Add(material);
            if (!isShared)
            {
                ClippedMaterials.Clip(material);
            }
            else if (!shared.Contains(material))
            {
                shared.Add(material);
                clipped.Take(material);
            }
        }

        foreach (var material in materials)
            material.SetFloat(ClipEdge, edge);
        Show(AreaInWorld(clipArea));
    }

    protected override void OnLate()
    {
        if (area != null && AreaInWorld(area) is var now && now != shown)
            Show(now);
    }

    protected override void OnEnded()
    {
        foreach (var material in shared)
            clipped.GiveBack(material);
        shared.Clear();
    }

    static Vector4 AreaInWorld(UiRect area)
    {
        var rect = area.Rect;
        var (low, high) = (
            area.PointToWorld(new Vector3(rect.X, rect.Y, 0)), area.PointToWorld(new Vector3(rect.MaxX, rect.MaxY, 0)));
        return new Vector4(low.X, low.Y, high.X, high.Y);
    }

    void Show(Vector4 corners)
    {
        shown = corners;
        foreach (var material in materials)
            if (material != null)
                material.SetVector(ClipRect, corners);
    }
}
