using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo;

/// <summary>What drops leave on the ground: a few pieces around the main camera, which come anew one after the other.</summary>
/// <param name="delay">Seconds from one piece to the next, the first time.</param>
/// <param name="lifetime">Seconds for which a piece lies where it is.</param>
sealed class GroundLayer(float delay, float lifetime)
{
    const int MostPieces = 100;

    /// <summary>The heights below a piece are this many to each side, and as many metres apart as its shader says.</summary>
    const int Heights = 4, Spacing = 14;

    static readonly int HeightsId = Shader.PropertyId("_GroundHeights");

    readonly List<(MeshFilter Piece, float Left)> all = [];
    readonly PropertyBlock values = new();
    WeatherPieces? pieces;
    Transform? root;
    int count = 4;
    bool enabled = true;

    /// <param name="count">From the next time on.</param>
    public void Set(bool enabled, int count) => (this.enabled, this.count) = (enabled, Math.Clamp(count, 0, MostPieces));

    public void Build(WeatherPieces pieces, Transform parent)
    {
        if (!enabled)
            return;
        this.pieces = pieces;
        root = new SceneObject("Ground").Transform;
        root.SetParent(parent, false);
        root.SceneObject.SetActive(false);
        for (var i = 0; i < count; i++)
        {
            all.Add((pieces.Make(root, i), i * delay));
            all[i].Piece.SceneObject.SetActive(false);
        }
    }

    /// <param name="isShown">The first drops have landed.</param>
    public void Step(Vector3 eye, bool isShown)
    {
        if (root == null)
            return;
        root.SceneObject.SetActive(enabled && isShown);
        for (var i = 0; enabled && i < all.Count; i++)
        {
            if (!IsOver(i))
                continue;
            var piece = all[i].Piece;
            all[i] = (piece, lifetime);
            Lay(piece, eye);
            piece.SceneObject.SetActive(true);
            pieces!.Change(piece);
        }
    }

    /// <summary>Nothing comes anew.</summary>
    public void RunOut()
    {
        for (var i = 0; i < all.Count; i++)
            if (IsOver(i))
                all[i].Piece.SceneObject.SetActive(false);
    }

    public void Clear()
    {
        EngineObject.DestroyNow(root.OrNull()?.SceneObject);
        root = null;
        all.Clear();
    }

    /// <summary>On the ground, also on hills; at height 0 where there is none.</summary>
    void Lay(MeshFilter piece, Vector3 eye)
    {
        var place = eye with { Y = HeightAt(eye.X, eye.Z, 0) };
        var heights = default(Matrix4x4);
        for (var row = 0; row < Heights; row++)
            for (var column = 0; column < Heights; column++)
                heights[row, column] = HeightAt(place.X + Away(column), place.Z + Away(row), place.Y) - place.Y;
        piece.Transform.LocalPosition = place;
        values.SetMatrix(HeightsId, heights);
        piece.SceneObject.FindComponent<MeshRenderer>()!.SetPropertyBlock(values);

        static float Away(int index) => (index - (Heights - 1) / 2f) * Spacing;
        static float HeightAt(float x, float z, float usual) => Ground.Find(x, z, out var ground) ? ground.Point.Y : usual;
    }

    bool IsOver(int index)
    {
        var (piece, left) = all[index];
        all[index] = (piece, left - GameClock.FrameTime);
        return all[index].Left < 0;
    }
}
