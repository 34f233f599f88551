using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A band that lies in the world and is made anew in each frame, row by row.</summary>
sealed class RibbonMesh
{
    const int LeastRows = 16;

    readonly Mesh mesh = new() { Name = "Ribbon" };
    Vector3[] places = [];
    Vector2[] uvs = [];
    Colour32[] colours = [];
    int rows;
    bool isInterrupted;

    public RibbonMesh(SceneObject owner, Material material)
    {
        var holder = new SceneObject(mesh.Name);
        holder.Transform.SetParent(EffectTree.OutsideOf(owner), keepWorld: false);
        holder.AddComponent<MeshFilter>().SharedMesh = mesh;
        Renderer = holder.AddComponent<MeshRenderer>();
        (Renderer.SharedMaterial, Renderer.ShadowCasting) = (material, 0);
    }

    public MeshRenderer Renderer { get; }

    public void Clear() => (rows, isInterrupted) = (0, false);

    /// <param name="uv">Of the first end.</param>
    public void Add(Vector3 start, Vector3 end, Vector2 uv, Vector2 endUv, Colour32 colour)
    {
        if (isInterrupted && rows > 0)
        {
            // Rows without width lead to the next band: nothing is seen of them.
            isInterrupted = false;
            var last = places[rows * 2 - 1];
            Add(last, last, uv, uv, colour);
            Add(start, start, uv, uv, colour);
        }

        if (rows * 2 == places.Length)
            Grow();
        var first = rows++ * 2;
        (places[first], places[first + 1]) = (start, end);
        (uvs[first], uvs[first + 1]) = (uv, endUv);
        (colours[first], colours[first + 1]) = (colour, colour);
    }

    /// <summary>The next row is not joined to the last one.</summary>
    public void Interrupt() => isInterrupted = true;

    /// <summary>Shows the rows that were added.</summary>
    public void Show()
    {
        Renderer.Enabled = rows > 1;
        if (rows < 2)
            return;

        // Rows that are left over lie in one point.
        places.AsSpan(rows * 2).Fill(places[rows * 2 - 1]);
        mesh.Vertices = places;
        mesh.SetUvs(0, uvs);
        mesh.Colours = colours;
        mesh.RecalculateBounds();
    }

    public void End()
    {
        if (Renderer != null)
            EngineObject.Destroy(Renderer.SceneObject);
        EngineObject.DestroyNow(mesh, assets: true);
    }

    void Grow()
    {
        var room = Math.Max(rows * 2, LeastRows);
        Array.Resize(ref places, room * 2);
        Array.Resize(ref uvs, room * 2);
        Array.Resize(ref colours, room * 2);
        var triangles = new List<int>();
        for (var row = 0; row < room - 1; row++)
        {
            var first = row * 2;
            triangles.AddRange([first, first + 1, first + 2, first + 2, first + 1, first + 3]);
        }

        mesh.Vertices = places;
        mesh.Triangles = [.. triangles];
    }
}
