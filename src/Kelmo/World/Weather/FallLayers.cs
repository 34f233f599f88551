using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Drops or flakes in front of the weather's camera: large meshes that fall as a whole and begin anew at the top.
/// </summary>
/// <param name="top">Where a layer begins anew.</param>
/// <param name="bottom">Where it ends.</param>
/// <param name="distance">From the camera, forward.</param>
sealed class FallLayers(float top, float bottom, float distance, float speed)
{
    const int Count = 3, MostMeshes = 100;
    const float Spacing = 15, SlowestFall = 0.1f, FastestFall = 1000;

    readonly List<(Transform Root, MeshFilter[] Meshes)> layers = [];
    WeatherPieces? pieces;
    int meshCount = 2;
    float speed = speed;

    /// <param name="meshCount">In each layer, from the next time on.</param>
    /// <param name="speed">Metres a second, from now on.</param>
    public void Set(int meshCount, float speed)
    {
        this.meshCount = Math.Clamp(meshCount, 0, MostMeshes);

        // What does not fall would never run out.
        this.speed = speed > SlowestFall ? Math.Min(speed, FastestFall) : SlowestFall;
    }

    public void Build(WeatherPieces pieces, Transform parent, Vector3 eye)
    {
        this.pieces = pieces;
        for (var layer = 0; layer < Count; layer++)
        {
            var root = new SceneObject("Layer").Transform;
            root.SetParent(parent, false);
            root.Position = Ahead(eye, eye.Y + layer * Spacing);
            var meshes = new MeshFilter[meshCount];
            for (var i = 0; i < meshCount; i++)
                meshes[i] = pieces.Make(root, layer + i * Count);
            layers.Add((root, meshes));
        }
    }

    /// <param name="drift">Metres a second, to the right.</param>
    /// <param name="isAhead">Keeps them in front of the camera also while they fall.</param>
    /// <returns>True when one has reached the bottom.</returns>
    public bool Fall(Vector3 eye, float drift, bool isAhead)
    {
        var hasLanded = false;
        foreach (var (root, meshes) in layers)
        {
            Move(root, isAhead ? Ahead(eye, root.Position.Y) : root.Position, drift);
            var depth = bottom - root.Position.Y;
            if (!(depth > 0))
                continue;
            hasLanded = true;
            root.Position = Ahead(eye, top - depth % (top - bottom));
            foreach (var mesh in meshes)
                pieces!.Change(mesh);
        }

        return hasLanded;
    }

    /// <returns>False when nothing is left.</returns>
    public bool RunOut(float drift)
    {
        for (var i = layers.Count - 1; i >= 0; i--)
        {
            var root = layers[i].Root;
            Move(root, root.Position, drift);
            if (root.Position.Y >= bottom)
                continue;
            EngineObject.DestroyNow(root.SceneObject);
            layers.RemoveAt(i);
        }

        return layers.Count > 0;
    }

    public void Clear()
    {
        foreach (var (root, _) in layers)
            EngineObject.DestroyNow(root.SceneObject);
        layers.Clear();
    }

    /// <summary>Drops lean the way they go.</summary>
    void Move(Transform root, Vector3 from, float drift) => root.SetPositionAndRotation(
        from + new Vector3(drift, -speed, 0) * GameClock.FrameTime,
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan(drift / speed)));

    Vector3 Ahead(Vector3 eye, float height) => new(eye.X, height, eye.Z + distance);
}
