/*
 * Keeps the tufts of a block of cells as quads of four corners and builds one mesh from them.
 * Adding a tuft stores its corners and switches the component on; the next late step rebuilds the
 * mesh, writes the bend of each tuft and switches the component off again. SetTarget only notes a
 * goal: Animate has to be called step by step to move the values, and it wakes the component while
 * something moves. The lists run in parallel, four corners to one quad.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The tufts of some neighbouring cells, drawn as one mesh. It sleeps until one of them changes.</summary>
sealed class QuadPatch : ScriptComponent
{
    /// <summary>A patch is as many cells wide and long as this power of two.</summary>
    const int SizePower = 4;

    const int Corners = 4;
    const float Rise = 0.4f, Fall = 0.04f, Rest = -0.01f;

    /// <summary>Of the part of the picture that a tuft shows.</summary>
    const float Edge = 0.01f, FarEdge = 0.1875f;

    /// <summary>Degrees a second.</summary>
    const float SwaySpeed = 161;

    struct Quad
    {
        public (int X, int Z) Cell;
        /// <summary>
        /// A target of float.MinValue means that nothing pulls the tuft up.
        /// </summary>
        public float Value, Target;
    }

    readonly List<Quad> quads = [];
    readonly List<Vector3> places = [];
    readonly List<Vector4> sway = [];
    readonly Mesh mesh = new() { Name = nameof(QuadPatch) };
    /// <summary>
    /// One entry per corner: X is the bend plus 1, Y the speed. Only Build gives it the right
    /// length.
    /// </summary>
    Vector2[] strengths = [];
    bool hasGrown;

    /// <summary>
    /// The shift rounds down for negative cells too: 0 to 15 give 0, 16 gives 1, and -1 gives -1.
    /// </summary>
    public static (int, int) KeyOf(int cellX, int cellZ) => (cellX >> SizePower, cellZ >> SizePower);

    /// <summary>An empty patch where the cell lies.</summary>
    public static QuadPatch Add(Transform? parent, int cellX, int cellZ, Material material)
    {
        var holder = new SceneObject(nameof(QuadPatch), typeof(MeshFilter), typeof(MeshRenderer));
        holder.Transform.SetParent(parent, false);
        holder.Transform.Position = new Vector3(cellX, 0, -(float)cellZ);
        holder.FindComponent<MeshRenderer>()!.SharedMaterial = material;
        var patch = holder.AddComponent<QuadPatch>();
        holder.FindComponent<MeshFilter>()!.SharedMesh = patch.mesh;
        return patch;
    }

    public void Add(int cellX, int cellZ, Vector3 place)
    {
        var (width, height) = (Between(1.5f, 2), Between(1, 2.5f));
        var (aside, back) = (Between(-1, 1), Between(-1, 1));
        var turn = Maths.FromEuler(new Vector3(60, 0, 0)) * Maths.FromEuler(new Vector3(0, Random.Shared.Next(-30, 30), 0));
        // Corners are relative to the patch, whose position must therefore be set before tufts are
        // added.
        var foot = place + new Vector3(aside, back, -back) - Transform.Position;
        var right = Vector3.Transform(new Vector3(width / 2, 0, 0), turn);
        var up = Vector3.Transform(new Vector3(0, height, 0), turn);
        // Bottom left, bottom right, top right, top left: sway, picture, triangles and bend all
        // rely on this order.
        places.AddRange([foot - right, foot + right, foot + right + up, foot - right + up]);

        // How freely the corner moves, how far, and when: in degrees.
        var bottom = new Vector4(0, 0.93f, 1.01f, 0);
        var top = new Vector4(1, Between(0.8f, 1.2f) * 0.2f * height / 2.5f, Between(0.8f, 1.2f) * 90, 0);
        sway.AddRange([bottom, bottom, top, top]);
        quads.Add(new Quad { Cell = (cellX, cellZ), Value = Rest, Target = float.MinValue });
        (hasGrown, Enabled) = (true, true);
    }

    public void SetTarget(int cellX, int cellZ, float target)
    {
        foreach (ref var quad in CollectionsMarshal.AsSpan(quads))
            if (quad.Cell == (cellX, cellZ))
                quad.Target = target;
    }

    /// <summary>One step of all tufts: quickly up to the target, then slowly down. False when all are at rest.</summary>
    public bool Animate()
    {
        var isMoving = false;
        foreach (ref var quad in CollectionsMarshal.AsSpan(quads))
        {
            // With a target of 1 the value goes from -0.01 over 0.39 and 0.79 to 1.19, which
            // clears the target; then about 30 steps of 0.04 bring it back to -0.01.
            if (quad.Value < quad.Target)
            {
                quad.Value += Rise;
                if (quad.Target < quad.Value)
                    quad.Target = float.MinValue;
            }
            else if (quad.Value > 0)
            {
                quad.Value -= Fall;
            }
            else
            {
                continue;
            }

            // The step that reaches rest still counts, so that its value gets into the mesh; the
            // next one returns false.
            isMoving = true;
        }

        // Only ever switches on, as a patch that has just grown may still wait for its build.
        Enabled |= isMoving;
        return isMoving;
    }

    protected override void OnLate()
    {
        // Must come first, since the loop below writes to an array that fits the present number of
        // tufts.
        if (hasGrown)
            Build();
        // Only the two top corners bend; the bottom ones keep the 1 from Build.
        for (var i = 0; i < quads.Count; i++)
            strengths[i * Corners + 2].X = strengths[i * Corners + 3].X = quads[i].Value + 1;
        mesh.SetUvs(2, strengths);
        (hasGrown, Enabled) = (false, false);
    }

    protected override void OnDestroyed() => EngineObject.DestroyNow(mesh, assets: true);

    static float Between(float least, float most) => float.Lerp(least, most, Random.Shared.NextSingle());

    void Build()
    {
        var (uvs, tangents) = (new Vector2[places.Count], new Vector4[places.Count]);
        var triangles = new int[quads.Count * 6];
        strengths = new Vector2[places.Count];
        Array.Fill(strengths, new Vector2(1, SwaySpeed));
        for (var first = 0; first < places.Count; first += Corners)
        {
            ((ReadOnlySpan<Vector2>)[new(Edge), new(FarEdge, Edge), new(FarEdge), new(Edge, FarEdge)])
                .CopyTo(uvs.AsSpan(first));
            tangents[first] = tangents[first + 1] = new Vector4(0, 0.93f, 1.01f, 0);
            // The same for each tuft, unlike the random sway in the second set of coordinates.
            tangents[first + 2] = tangents[first + 3] = new Vector4(1, 0.77f, 60.5f, 0);
            ((ReadOnlySpan<int>)[first, first + 2, first + 1, first, first + 3, first + 2])
                .CopyTo(triangles.AsSpan(first / Corners * 6));
        }

        // Vertices go in before the triangles that refer to them, and normals and bounds are
        // worked out from both.
        mesh.Vertices = [.. places];
        mesh.SetUvs(0, uvs);
        mesh.SetUvs(1, [.. sway]);
        mesh.Tangents = tangents;
        mesh.Triangles = triangles;
        mesh.RecalculateNormals();
        mesh.RecalculateBounds();
    }
}
