using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Mirrors the main role, and nobody else, in level surfaces: water, or polished ground. Each scene has its own.
/// </summary>
sealed class PlaneReflection : ScriptComponent
{
    const float Interval = 1f / 30;
    const int LargestPicture = 4096;

    /// <summary>Surfaces that rise by more metres are mirrors at the height of the main role's feet.</summary>
    const float Flat = 0.05f;

    static readonly int Mirror = Shader.PropertyId("_Mirror");
    static readonly ClientValue<PlaneReflection?> current = new(default(PlaneReflection?));

    readonly MirrorView view = new("Mirrored main role", FilterMode.Point);
    readonly Dictionary<string, Material> materials = new(StringComparer.Ordinal);
    Renderer? surface;
    int size = 512;
    float next;

    /// <summary>On an object of its own: main cameras come and go.</summary>
    public static PlaneReflection GetOrCreate()
    {
        if (current.Value == null)
            current.Value = new SceneObject("Plane reflection").AddComponent<PlaneReflection>();
        return current.Value;
    }

    /// <param name="pixels">On each side of the picture; others than positive numbers change nothing.</param>
    public void SetTextureSize(int pixels)
    {
        if (pixels > 0)
            size = Math.Min(pixels, LargestPicture);
    }

    /// <summary>The first material of the object shows the mirror from now on.</summary>
    public void RegisterMaterial(string? objectName)
    {
        if (objectName == null || SceneObject.Find(objectName).OrNull()?.FindComponent<Renderer>() is not { } renderer
            || renderer.SharedMaterial.OrNull() is not { } material)
            return;
        surface = renderer;
        if (!materials.TryGetValue(material.Name, out var known) || known == null)
            materials[material.Name] = material;
    }

    protected override void OnLate()
    {
        if (materials.Count == 0 || Camera.Main is not { } main || GameClock.Time < next)
            return;
        var eye = view.Prepare(size, size, 16);
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, Colour.Clear);
        eye.CullingMask = 1 << GameDefines.Current.LayerMainRole;
        if (!view.Draw(main, new Vector3(0, Height(), 0), Vector3.UnitY))
            return;
        next = Math.Max(next + Interval, GameClock.Time);
        foreach (var material in materials.Values)
            view.ShowIn(material, Mirror);
    }

    protected override void OnDisabled()
    {
        view.Release();
        foreach (var material in materials.Values)
            view.ShowIn(material, Mirror);
        materials.Clear();
        next = 0;
    }

    float Height() => surface != null && surface.Bounds is { Size.Y: < Flat } bounds
        ? bounds.Centre.Y
        : HeightOfMainRole();

    static float HeightOfMainRole()
    {
        foreach (var entity in EntityManager.Current.GetEntities().Values)
            if (entity.GetKind() == EntityKind.MainRole)
                return entity.GetPosition().Y;
        return 0;
    }
}
