using System.Numerics;

namespace Kelmo.Makers;

internal readonly record struct Vertex(Vector3 Position, Vector3 Normal, Vector2 Uv, int BoneA, int BoneB, float Blend);

/// <summary>
/// A mesh in the making. Left-handed, y up, facing +z; triangles are clockwise from outside. Colour, bone and place
/// are set first and hold for what is added afterwards.
/// </summary>
internal sealed class Shape(string name, Rig? rig = null)
{
    readonly List<(Vector3 Position, Vector2 Uv, int BoneA, int BoneB, float Blend, bool IsBlade)> corners = [];
    readonly Stack<Matrix4x4> places = new([Matrix4x4.Identity]);
    Ink ink;
    float darkest;
    float lightest = 1;
    bool isBlade;
    int boneA;
    int boneB;

    public string Name { get; } = name;

    public Rig? Rig { get; } = rig;

    /// <summary>Edges sharper than this many degrees stay visible.</summary>
    public float Crease { get; init; } = 38;

    /// <summary>Where the mesh's own origin lies in the model: parts that turn have one of their own.</summary>
    public Vector3 Place { get; init; }

    public int TriangleCount => corners.Count / 3;

    /// <summary>The colour runs from its darkest tone at the foot of each part to the lightest at its top.</summary>
    public Shape Paint(Ink colour, float darkest = 0.15f, float lightest = 0.85f)
    {
        (ink, this.darkest, this.lightest) = (colour, darkest, lightest);
        return this;
    }

    /// <summary>Adds what is too thin to have a dark side: light falls on it as on the ground.</summary>
    public Shape Blades(Action<Shape> add)
    {
        isBlade = true;
        add(this);
        isBlade = false;
        return this;
    }

    /// <summary>The bone that moves what follows; with two, rings say how much the second one counts.</summary>
    public Shape On(string bone, string? second = null)
    {
        boneA = Rig!.IndexOf(bone);
        boneB = second == null ? boneA : Rig.IndexOf(second);
        return this;
    }

    /// <summary>Adds parts in a frame of their own: moved, then turned about their origin (degrees), then
    /// scaled.</summary>
    public Shape At(float x, float y, float z, Action<Shape> add, float pitch = 0, float yaw = 0, float roll = 0,
        float scale = 1)
    {
        places.Push(Pose.Turn(pitch, yaw, roll, new Vector3(x, y, z), scale) * places.Peek());
        add(this);
        places.Pop();
        return this;
    }

    /// <summary>The same parts at x and mirrored at -x.</summary>
    public Shape Mirrored(Action<Shape, string> add)
    {
        add(this, "_r");
        places.Push(Matrix4x4.CreateScale(-1, 1, 1) * places.Peek());
        add(this, "_l");
        places.Pop();
        return this;
    }

    /// <summary>A skin over cross-sections. Ends are closed unless the last ring is a point.</summary>
    public Shape Loft(int sides, params ReadOnlySpan<Ring> rings)
    {
        var (low, high) = (float.MaxValue, float.MinValue);
        foreach (var ring in rings)
            (low, high) = (MathF.Min(low, ring.Y), MathF.Max(high, ring.Y));

        var isRising = rings[^1].Y >= rings[0].Y;
        for (var i = 0; i + 1 < rings.Length; i++)
        {
            for (var side = 0; side < sides; side++)
            {
                var (a, b) = (Corner(rings[i], side), Corner(rings[i], side + 1));
                var (c, d) = (Corner(rings[i + 1], side), Corner(rings[i + 1], side + 1));
                if (isRising)
                    Quad(a, b, d, c);
                else
                    Quad(c, d, b, a);
            }
        }

        Cap(rings[0], isRising);
        Cap(rings[^1], !isRising);
        return this;

        (Vector3, float, float) Corner(Ring ring, int side) =>
            (ring.Point(side % sides * MathF.Tau / sides), Shade(ring.Y, low, high), ring.Bend);

        void Cap(Ring ring, bool isBottom)
        {
            if (ring.Width < 1e-4f)
                return;
            var centre = (new Vector3(ring.X, ring.Y, ring.Z), Shade(ring.Y, low, high), ring.Bend);
            for (var side = 0; side < sides; side++)
            {
                if (isBottom)
                    Triangle(centre, Corner(ring, side + 1), Corner(ring, side));
                else
                    Triangle(centre, Corner(ring, side), Corner(ring, side + 1));
            }
        }
    }

    /// <summary>An egg around the origin of the frame.</summary>
    public Shape Ball(float width, float height = 0, float depth = 0, int sides = 10, int rows = 6, float square = 0)
    {
        height = height == 0 ? width : height;
        var rings = new Ring[rows + 1];
        for (var i = 0; i <= rows; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / rows);
            sin = i == 0 || i == rows ? 0 : MathF.Pow(sin, 1 - 0.5f * square);
            rings[i] = new Ring(-cos * height, width * sin, (depth == 0 ? width : depth) * sin, Square: square);
        }

        return Loft(sides, rings);
    }

    /// <summary>A box with its foot at the origin of the frame.</summary>
    public Shape Box(float width, float height, float depth, float taper = 1)
    {
        var (x, z) = (width / 2, depth / 2);
        ReadOnlySpan<Vector3> foot = [new(-x, 0, -z), new(-x, 0, z), new(x, 0, z), new(x, 0, -z)];
        return Slab(foot, height, taper);
    }

    /// <summary>A flat outline, clockwise from above, raised to a height.</summary>
    public Shape Slab(ReadOnlySpan<Vector3> outline, float height, float taper = 1)
    {
        var centre = Vector3.Zero;
        foreach (var point in outline)
            centre += point / outline.Length;
        var top = new Vector3[outline.Length];
        for (var i = 0; i < top.Length; i++)
            top[i] = centre + (outline[i] - centre) * taper + Vector3.UnitY * height;
        for (var i = 0; i < top.Length; i++)
        {
            var next = (i + 1) % top.Length;
            Quad((outline[i], darkest, 0), (outline[next], darkest, 0), (top[next], lightest, 0),
                (top[i], lightest, 0));
            if (i is 0 || next is 0)
                continue;
            Triangle((top[0], lightest, 0), (top[i], lightest, 0), (top[next], lightest, 0));
            Triangle((outline[0], darkest, 0), (outline[next], darkest, 0), (outline[i], darkest, 0));
        }

        return this;
    }

    /// <summary>Any flat face, clockwise from outside, with one tone for all of it.</summary>
    public Shape Face(float shade, params ReadOnlySpan<Vector3> points)
    {
        for (var i = 1; i + 1 < points.Length; i++)
            Triangle((points[0], shade, 0), (points[i], shade, 0), (points[i + 1], shade, 0));
        return this;
    }

    /// <summary>One triangle in model space with texture coordinates of its own.</summary>
    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector2 uvA, Vector2 uvB, Vector2 uvC)
    {
        corners.Add((a, uvA, boneA, boneB, 0, isBlade));
        corners.Add((b, uvB, boneA, boneB, 0, isBlade));
        corners.Add((c, uvC, boneA, boneB, 0, isBlade));
    }

    /// <summary>Vertices with normals, shared where nothing differs.</summary>
    public (Vertex[] Vertices, int[] Triangles) Build()
    {
        var faces = new Vector3[TriangleCount];
        var around = new Dictionary<(int, int, int), List<int>>();
        for (var face = 0; face < faces.Length; face++)
        {
            var (a, b, c) =
                (corners[face * 3].Position, corners[face * 3 + 1].Position, corners[face * 3 + 2].Position);
            faces[face] = Vector3.Cross(b - a, c - a);
            for (var i = 0; i < 3; i++)
            {
                var key = Key(corners[face * 3 + i].Position);
                if (!around.TryGetValue(key, out var list))
                    around.Add(key, list = []);
                list.Add(face);
            }
        }

        var sharpest = MathF.Cos(Crease * MathF.PI / 180);
        var vertices = new Dictionary<Vertex, int>();
        var triangles = new int[corners.Count];
        for (var i = 0; i < corners.Count; i++)
        {
            var own = Vector3.Normalize(faces[i / 3]);
            var normal = Vector3.Zero;
            foreach (var face in around[Key(corners[i].Position)])
                if (Vector3.Dot(Vector3.Normalize(faces[face]), own) >= sharpest)
                    normal += faces[face];
            normal = Vector3.Normalize(normal);
            normal = new Vector3(MathF.Round(normal.X, 4), MathF.Round(normal.Y, 4), MathF.Round(normal.Z, 4));
            var (position, uv, a, b, blend, isThin) = corners[i];
            var vertex = new Vertex(position, isThin ? Vector3.UnitY : normal, uv, a, b, blend);
            if (!vertices.TryGetValue(vertex, out triangles[i]))
                vertices.Add(vertex, triangles[i] = vertices.Count);
        }

        return (vertices.Keys.ToArray(), triangles);
    }

    float Shade(float y, float low, float high) =>
        float.Lerp(darkest, lightest, high - low < 1e-5f ? 0.5f : (y - low) / (high - low));

    static (int, int, int) Key(Vector3 point) =>
        ((int)MathF.Round(point.X * 4096), (int)MathF.Round(point.Y * 4096), (int)MathF.Round(point.Z * 4096));

    void Quad((Vector3, float, float) a, (Vector3, float, float) b, (Vector3, float, float) c,
        (Vector3, float, float) d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    void Triangle((Vector3 Point, float Shade, float Bend) a, (Vector3 Point, float Shade, float Bend) b,
        (Vector3 Point, float Shade, float Bend) c)
    {
        var place = places.Peek();
        var (pa, pb, pc) =
            (Vector3.Transform(a.Point, place), Vector3.Transform(b.Point, place), Vector3.Transform(c.Point, place));
        if (Vector3.Cross(pb - pa, pc - pa).LengthSquared() < 1e-13f)
            return;
        if (place.GetDeterminant() < 0)
            (pb, pc, b, c) = (pc, pb, c, b);
        corners.Add((pa, Palette.Uv(ink, a.Shade), boneA, boneB, a.Bend, isBlade));
        corners.Add((pb, Palette.Uv(ink, b.Shade), boneA, boneB, b.Bend, isBlade));
        corners.Add((pc, Palette.Uv(ink, c.Shade), boneA, boneB, c.Bend, isBlade));
    }
}
