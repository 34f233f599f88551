/*
 * Keeps a mesh's vertex data in one MeshChannel per attribute and its indices in one array per
 * part. Setters change only these arrays; Ready then brings the graphics copy, a MeshUpload made
 * on first use, up to date. Channels carry their own mark of change, while a new vertex count or
 * new triangles call Check on the upload so that indices are validated again. Positions are best
 * set before triangles, since the first triangles of part 0 derive the bounds from them.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Triangles, in parts that may each have a material. Front faces are clockwise. Arrays are copied both ways.</summary>
public sealed class Mesh : EngineObject
{
    const int UvChannels = 4;

    /// <summary>
    /// Channel uses the attribute's number as index, so the order must follow VertexAttribute.
    /// Weights has no entry, as it travels inside the Bones channel.
    /// </summary>
    readonly MeshChannel[] channels =
    [
        new(VertexAttribute.Position),
        new(VertexAttribute.Normal),
        new(VertexAttribute.Tangent),
        new(VertexAttribute.Colour),
        new(VertexAttribute.Uv0),
        new(VertexAttribute.Uv1),
        new(VertexAttribute.Uv2),
        new(VertexAttribute.Uv3),
        new(VertexAttribute.Bones),
    ];

    /// <summary>
    /// Holds at least one part at any time, if only an empty one: PartCount refuses less, and Clear
    /// relies on parts[0].
    /// </summary>
    readonly List<int[]> parts = [[]];
    MeshUpload? upload;
    Bounds bounds;

    public Vector3[] Vertices
    {
        get => Channel(VertexAttribute.Position).As<Vector3>().ToArray();
        set
        {
            var before = VertexCount;
            Channel(VertexAttribute.Position).Set<Vector3>(value);
            Version++;
            // Whether indices fit depends on the number of vertices, not on where they lie, so
            // merely moving them spares the check. The bounds stay as they were.
            if (VertexCount != before)
                upload?.Check();
        }
    }

    public Vector3[] Normals
    {
        get => Channel(VertexAttribute.Normal).As<Vector3>().ToArray();
        set => Channel(VertexAttribute.Normal).Set<Vector3>(value);
    }

    /// <summary>Direction of the texture's width; w is 1 or -1, the side on which its height lies.</summary>
    public Vector4[] Tangents
    {
        get => Channel(VertexAttribute.Tangent).As<Vector4>().ToArray();
        set => Channel(VertexAttribute.Tangent).Set<Vector4>(value);
    }

    public Colour32[] Colours
    {
        get => Channel(VertexAttribute.Colour).As<Colour32>().ToArray();
        set => Channel(VertexAttribute.Colour).Set<Colour32>(value);
    }

    public BoneWeight[] BoneWeights
    {
        get => Channel(VertexAttribute.Bones).As<BoneWeight>().ToArray();
        set => Channel(VertexAttribute.Bones).Set<BoneWeight>(value);
    }

    /// <summary>For each bone, the way from the mesh's space into the bone's own at the time of binding.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];

    /// <summary>All indices, part after part; writing them leaves one part.</summary>
    public int[] Triangles
    {
        get => [.. parts.SelectMany(part => part)];
        set
        {
            // Drops the other parts first; the one that remains is then overwritten.
            PartCount = 1;
            SetTriangles(value, 0);
        }
    }

    public int PartCount
    {
        get => parts.Count;
        set
        {
            ArgumentOutOfRangeException.ThrowIfNegativeOrZero(value);
            while (parts.Count < value)
                parts.Add([]);
            // After growing, this removes nothing: from 2 parts to 5, the loop adds three empty
            // ones and the range is (5, 0).
            parts.RemoveRange(value, parts.Count - value);
            MarkShapeChanged();
        }
    }

    public int VertexCount => Channel(VertexAttribute.Position).Count;

    public int IndexCount => parts.Sum(part => part.Length);

    /// <summary>In the mesh's own space.</summary>
    public Bounds Bounds
    {
        get => bounds;
        set
        {
            if (bounds == value)
                return;
            bounds = value;
            // The counter is shared by all meshes, so a new number differs from those given to
            // other meshes before. Equal bounds return earlier and use up none.
            ShapeVersion = ++ShapeChanges;
        }
    }

    public bool IsReadable => true;

    /// <summary>Counts the changes of positions and triangles.</summary>
    internal int Version { get; private set; }

    /// <summary>Counts changes of any mesh's bounds.</summary>
    internal static int ShapeChanges { get; private set; }

    /// <summary>The change that gave this mesh its present bounds.</summary>
    internal int ShapeVersion { get; private set; }

    /// <summary>
    /// Arrays in main memory plus the copy in graphics memory, once there is one.
    /// </summary>
    internal override long HeldBytes =>
        channels.Sum(static channel => (long)channel.Bytes.Length) + IndexCount * sizeof(int) + (upload?.Size ?? 0);

    internal ReadOnlySpan<Vector3> Positions => Channel(VertexAttribute.Position).As<Vector3>();

    internal ReadOnlySpan<MeshChannel> Channels => channels;

    /// <summary>Texture coordinates with two components.</summary>
    public Vector2[] GetUvs(int channel) => Uv(channel).As<Vector2>().ToArray();

    /// <summary>Texture coordinates with four components.</summary>
    public Vector4[] GetUvs4(int channel) => Uv(channel).As<Vector4>().ToArray();

    public void SetUvs(int channel, Vector2[] values) => Uv(channel).Set<Vector2>(values);

    public void SetUvs(int channel, Vector4[] values) => Uv(channel).Set<Vector4>(values);

    public int[] GetTriangles(int part) => [.. Part(part)];

    public void SetTriangles(int[] indices, int part)
    {
        // Called for its range check alone, which throws before anything has changed.
        _ = Part(part);
        parts[part] = [.. indices];
        MarkShapeChanged();
        // Only bounds still at their default are filled in, so bounds set by hand survive. Later
        // changes of positions need RecalculateBounds.
        if (part == 0 && Bounds == default)
            RecalculateBounds();
    }

    public void RecalculateBounds() => Bounds = Bounds.Around(Positions);

    public void RecalculateNormals()
    {
        var positions = Positions;
        var normals = new Vector3[positions.Length];
        foreach (var part in parts)
        {
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                // The length of the cross product is twice the triangle's area, so large triangles
                // weigh more in the sum. Corners (0,0,0), (0,1,0), (1,0,0) give (0,0,-1).
                var normal = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
            }
        }

        for (var i = 0; i < normals.Length; i++)
            normals[i] = Maths.SafeNormalize(normals[i]);
        Normals = normals;
    }

    public void Clear()
    {
        // An empty set of bytes leaves a count of 0, whatever type the channel held before.
        foreach (var channel in channels)
            channel.Set<byte>([]);
        PartCount = 1;
        parts[0] = [];
        // Back to the default, so that the next triangles of part 0 work out the bounds anew.
        Bounds = default;
        MarkShapeChanged();
    }

    /// <summary>Else bones have nothing to move it by.</summary>
    internal bool HasSkin => BindPoses.Length > 0 && Channel(VertexAttribute.Bones).Count == VertexCount;

    internal Mesh Clone()
    {
        // Setting PartCount makes the empty parts that the loop below fills. The upload is not
        // taken over: the copy makes its own when first drawn.
        var copy = new Mesh { Name = Name, BindPoses = [.. BindPoses], PartCount = PartCount };
        for (var i = 0; i < channels.Length; i++)
            copy.channels[i].CopyFrom(channels[i]);
        for (var part = 0; part < PartCount; part++)
            copy.parts[part] = [.. parts[part]];
        copy.Bounds = Bounds;
        return copy;
    }

    /// <summary>
    /// The cast turns a negative number into a huge one, so one comparison covers both ends: -1
    /// becomes 4294967295.
    /// </summary>
    internal ReadOnlySpan<int> Part(int part) => (uint)part < (uint)parts.Count
        ? parts[part]
        : throw new ArgumentOutOfRangeException(nameof(part), part, $"{Name} has {parts.Count} parts");

    /// <summary>
    /// The mesh in graphics memory with all changes; null when its arrays do not fit together, which is logged once.
    /// </summary>
    internal MeshUpload? Ready(GraphicsDevice device)
    {
        // The upload keeps the device of the first call; later calls only refresh it.
        upload ??= new MeshUpload(this, device);
        return upload.Refresh() ? upload : null;
    }

    private protected override EngineObject Duplicate() => Clone();

    private protected override void OnEnd() => upload?.Dispose();

    void MarkShapeChanged()
    {
        Version++;
        upload?.Check();
    }

    MeshChannel Channel(VertexAttribute attribute) => channels[(int)attribute];

    /// <summary>
    /// Checked here because channel 4 would otherwise land on Bones, which follows Uv3.
    /// </summary>
    MeshChannel Uv(int channel) => (uint)channel < UvChannels
        ? channels[(int)VertexAttribute.Uv0 + channel]
        : throw new ArgumentOutOfRangeException(nameof(channel), channel, "a mesh has texture coordinates 0 to 3");
}
