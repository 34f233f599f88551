using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The surface that a line has swept in the last moments. Its picture runs from now, left, to its end.</summary>
public sealed class BladeRibbon : ScriptComponent
{
    const float LifeTime = 0.22f;
    const int Rows = 32;

    /// <summary>Of a blade whose tip is not marked, in metres.</summary>
    static readonly Vector3 usualTip = new(0, 0, 1.2f);

    readonly List<RibbonPoint> moments = [];
    readonly Vector3[] places = new Vector3[Rows * 2];
    readonly Mesh mesh = new();
    MeshRenderer? shown;
    Transform? hand;
    Transform? tip;

    /// <summary>Else what is there fades.</summary>
    public bool IsGrowing { get; set; }

    /// <param name="material">Ends with the ribbon.</param>
    internal void Follow(Transform newHand, Transform? newTip, Material material)
    {
        (hand, tip) = (newHand, newTip);
        mesh.Vertices = places;
        mesh.SetUvs(0, [.. Enumerable.Range(0, places.Length).Select(static i => new Vector2(i / 2 / (Rows - 1f), i % 2))]);
        mesh.Triangles = [.. Enumerable.Range(0, Rows - 1).Select(static row => row * 2)
            .SelectMany(static i => new[] { i, i + 1, i + 2, i + 2, i + 1, i + 3 })];
        SceneObject.AddComponent<MeshFilter>().SharedMesh = mesh;
        shown = SceneObject.AddComponent<MeshRenderer>();
        (shown.SharedMaterial, shown.ShadowCasting, shown.Enabled) = (material, 0, false);
    }

    /// <summary>Late, when the hand has its place.</summary>
    protected override void OnLate()
    {
        var now = GameClock.Time;
        if (IsGrowing && hand != null)
            moments.Add(new RibbonPoint(now, hand.Position, tip != null ? tip.Position : hand.PointToWorld(usualTip)));
        while (moments.Count > 0 && moments[0].Time < now - LifeTime)
            moments.RemoveAt(0);
        shown!.Enabled = moments.Count > 1;
        if (!shown.Enabled)
            return;

        var next = moments.Count - 1;
        for (var row = 0; row < Rows; row++)
        {
            var time = now - LifeTime * row / (Rows - 1);
            while (next > 1 && moments[next - 1].Time > time)
                next--;
            (_, places[row * 2], places[row * 2 + 1]) = At(next, time);
        }

        mesh.Vertices = places;
        mesh.RecalculateBounds();
    }

    protected override void OnDestroyed()
    {
        EngineObject.DestroyNow(mesh, assets: true);
        EngineObject.DestroyNow(shown.OrNull()?.SharedMaterial, assets: true);
    }

    /// <summary>Between a moment and the one before it, on a curve through their neighbours.</summary>
    RibbonPoint At(int index, float time)
    {
        var (start, end) = (moments[index - 1], moments[index]);
        var (before, after) = (moments[Math.Max(index - 2, 0)], moments[Math.Min(index + 1, moments.Count - 1)]);
        var part = end.Time > start.Time ? Math.Clamp((time - start.Time) / (end.Time - start.Time), 0, 1) : 1;
        return RibbonPoint.Between(before, start, end, after, part);
    }
}
