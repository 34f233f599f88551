using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Tufts that stand scattered on the ground, filed by cells of one metre. What stirs in a cell lets its tufts bend for a
/// moment.
/// </summary>
public class CellQuadScatter : Singleton<CellQuadScatter>
{
    const string Picture = "grass";

    /// <summary>The tufts of all instances lie below it. Without one they go with the scene.</summary>
    static readonly ClientValue<SceneObject?> root = new(default(SceneObject?));

    readonly Dictionary<(int, int), QuadPatch> patches = [];
    readonly List<QuadPatch> stirred = [];
    Material? material;

    /// <summary>Takes all tufts of this instance away.</summary>
    public void Clear()
    {
        RemoveAll();
        if (root.Value != null)
            return;
        root.Value = new SceneObject("Scattered quads");
        EngineObject.Keep(root.Value);
    }

    /// <summary>One tuft near the point.</summary>
    public void Spawn(Vector3 position)
    {
        if (!float.IsFinite(position.Y))
            throw new ArgumentOutOfRangeException(nameof(position), position, "no tuft can stand there");
        var (x, z) = (CellOf(position.X), CellOf(-position.Z));
        ref var patch = ref CollectionsMarshal.GetValueRefOrAddDefault(patches, QuadPatch.KeyOf(x, z), out _);
        if (patch == null)
            patch = QuadPatch.Add(root.Value.OrNull()?.Transform, x, z, SharedMaterial());
        patch.Add(x, z, position);
    }

    /// <param name="target">How strongly the tufts of the cell bend before they come to rest; they stand still at 0.</param>
    public void SetCellTarget(int cellX, int cellZ, float target)
    {
        if (!patches.TryGetValue(QuadPatch.KeyOf(cellX, cellZ), out var patch) || patch == null)
            return;
        patch.SetTarget(cellX, cellZ, target);
        if (!stirred.Contains(patch))
            stirred.Add(patch);
    }

    /// <summary>One step of the movement; the client makes one each frame.</summary>
    public void Update()
    {
        for (var i = stirred.Count - 1; i >= 0; i--)
            if (stirred[i] == null || !stirred[i].Animate())
                stirred.RemoveAt(i);
    }

    /// <summary>When the client ends.</summary>
    internal void Dispose()
    {
        RemoveAll();
        EngineObject.DestroyNow(root.Value);
    }

    /// <summary>The nearest, of two the even one.</summary>
    static int CellOf(float place) => MathF.Round(place) is >= int.MinValue and < -(float)int.MinValue and var cell
        ? (int)cell
        : throw new ArgumentOutOfRangeException(nameof(place), place, "there is no cell so far away");

    void RemoveAll()
    {
        foreach (var patch in patches.Values)
            if (patch != null)
                EngineObject.DestroyNow(patch.SceneObject);
        patches.Clear();
        stirred.Clear();
    }

    Material SharedMaterial()
    {
        if (material == null)
            material = new Material(ScreenShaders.Find(nameof(CellQuadScatter)));
        if (material.MainTexture.IfCurrent() == null)
            material.MainTexture = BundleAssetHelper.LoadImageTexture(Picture, alpha: true);
        return material;
    }
}
