/*
 * Turns a model into nodes, meshes, a skin and animations and saves them as one GLB file. Write
 * leads: bones become nodes, the skin binds them, AddMesh makes a mesh of each shape, and AddClip
 * samples the movements. The dictionary from bone to node ties these steps together, and its order
 * is the joint numbering that the vertices use. Positions, normals and rotations pass through the
 * Turned overloads, so the change of handedness must stay the same in both.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Kelmo.Makers;

/// <summary>Writes a model as glTF binary, which is right-handed: x turns round, and with it every triangle.</summary>
internal static class GltfFile
{
    /// <summary>
    /// Compared with the dot product of two quaternions, which is the cosine of half the angle
    /// between them: this value lets about 0.11 degrees count as still.
    /// </summary>
    const float StillAngle = 0.9999995f;

    public static void Write(Model model, string path)
    {
        var root = ModelRoot.CreateModel();
        var scene = root.UseScene("scene");
        var nodes = new Dictionary<Bone, Node>();
        foreach (var bone in model.Rig?.Bones ?? [])
        {
            // Looks up the parent's node, so a bone listed before its parent would fail here.
            var node = bone.Parent == null ? scene.CreateNode(bone.Name) : nodes[bone.Parent].CreateNode(bone.Name);
            var (rotation, place) = bone.Local;
            node.LocalTransform = new SharpGLTF.Transforms.AffineTransform(null, Turned(rotation), Turned(place));
            nodes.Add(bone, node);
        }

        Skin? skin = null;
        if (nodes.Count > 0)
        {
            skin = root.CreateSkin(model.Name);
            // The inverse bind matrices come from where the nodes stand now, so all must already
            // be at rest. Nothing is removed from the dictionary, so its values come in the order
            // of Rig.Bones, and joint 3 is the bone for which Rig.IndexOf gives 3.
            skin.BindJoints(Matrix4x4.Identity, [.. nodes.Values]);
            skin.Skeleton = nodes.Values.First();
        }

        var material = root.CreateMaterial(model.Material);
        foreach (var shape in model.Shapes)
        {
            var node = scene.CreateNode(shape.Name);
            node.Mesh = AddMesh(root, shape, material);
            if (shape.Place != Vector3.Zero)
                node.LocalTransform = new SharpGLTF.Transforms.AffineTransform(null, null, Turned(shape.Place));
            if (skin != null)
                node.Skin = skin;
        }

        foreach (var clip in model.Clips ?? [])
            AddClip(root, clip, nodes);
        // Each call of View made a buffer of its own, while a GLB carries a single binary chunk.
        root.MergeBuffers();
        root.SaveGLB(path);
    }

    static Mesh AddMesh(ModelRoot root, Shape shape, Material material)
    {
        var (vertices, triangles) = shape.Build();
        var mesh = root.CreateMesh(shape.Name);
        var part = mesh.CreatePrimitive();
        part.Material = material;
        Set("POSITION", vertices.Select(vertex => Turned(vertex.Position)).ToArray(), DimensionType.VEC3);
        Set("NORMAL", vertices.Select(vertex => Turned(vertex.Normal)).ToArray(), DimensionType.VEC3);
        // The palette counts v from the dark foot upwards, glTF from the top down: 0.98, the
        // sunlit end, becomes 0.02.
        Set("TEXCOORD_0", vertices.Select(vertex => new Vector2(vertex.Uv.X, 1 - vertex.Uv.Y)).ToArray(),
            DimensionType.VEC2);
        if (shape.Rig != null)
        {
            // Four joint numbers for each vertex, laid out flat. Without a blend the second weight
            // is 0, and its joint is written as 0 too.
            var joints =
                vertices.SelectMany(vertex =>
                new[] { (ushort)vertex.BoneA, (ushort)(vertex.Blend > 0 ? vertex.BoneB : 0), (ushort)0,
                (ushort)0 }).ToArray();
            Set("JOINTS_0", joints, DimensionType.VEC4, EncodingType.UNSIGNED_SHORT, vertices.Length);
            Set("WEIGHTS_0", vertices.Select(vertex => new Vector4(1 - vertex.Blend, vertex.Blend, 0, 0)).ToArray(),
                DimensionType.VEC4);
        }

        var indices = new ushort[triangles.Length];
        // Mirroring x turns the winding over, so the second and third corner change places: 0, 1,
        // 2 is written as 0, 2, 1, and the face still looks outwards.
        for (var i = 0; i < triangles.Length; i += 3)
            (indices[i], indices[i + 1], indices[i + 2]) =
                ((ushort)triangles[i], (ushort)triangles[i + 2], (ushort)triangles[i + 1]);
        // Indices have 16 bits. 65535 vertices still pass, with 65534 as the highest index; one
        // more stops the export before anything is saved.
        if (vertices.Length > ushort.MaxValue)
            throw new InvalidOperationException($"{shape.Name} has too many vertices");
        var index = root.CreateAccessor(null);
        index.SetIndexData(View(root, indices, BufferMode.ELEMENT_ARRAY_BUFFER), 0, indices.Length,
            IndexEncodingType.UNSIGNED_SHORT);
        part.SetIndexAccessor(index);
        return mesh;

        // A count of 0 means one array element for each vertex; the flat joints must give their
        // own, or four times too many would be declared.
        void Set<T>(string name, T[] data, DimensionType dimension, EncodingType encoding = EncodingType.FLOAT,
            int count = 0) where T : unmanaged
        {
            var accessor = root.CreateAccessor(null);
            accessor.SetVertexData(View(root, data, BufferMode.ARRAY_BUFFER), 0, count == 0 ? data.Length : count,
                new AttributeFormat(dimension, encoding, false));
            part.SetVertexAccessor(name, accessor);
        }
    }

    static BufferView View<T>(ModelRoot root, T[] data, BufferMode mode) where T : unmanaged =>
        root.UseBufferView(MemoryMarshal.AsBytes(data.AsSpan()).ToArray(), 0, null, 0, mode);

    static void AddClip(ModelRoot root, Clip clip, Dictionary<Bone, Node> nodes)
    {
        // Both ends are sampled: half a second at 24 frames gives 12 steps and 13 poses, the last
        // exactly at the clip's end.
        var frames = (int)MathF.Round(clip.Seconds * Clip.Rate);
        var poses = Enumerable.Range(0,
            frames + 1).Select(frame => clip.At(frame / (float)frames * clip.Seconds)).ToArray();
        var animation = root.CreateAnimation(clip.Name);
        foreach (var (bone, node) in nodes)
        {
            var turns = Keys(poses, clip, pose => Turned(Posing.LocalRotation(bone, pose)), IsBetween);
            // Two keys are only the first and the last, which may hold a steady pose away from
            // rest. The channel is left out when both lie at rest, as the node's own transform
            // says the same. Abs is needed because a quaternion and its negative are one rotation.
            if (turns.Count > 2
                || turns.Values.Any(turn => MathF.Abs(Quaternion.Dot(turn, Turned(bone.Local.Rotation))) < StillAngle))
                animation.CreateRotationChannel(node, turns, true);
            var moves = Keys(poses, clip, pose => Turned(Posing.LocalPlace(bone, pose)), IsBetween);
            if (moves.Count > 2 || moves.Values.Any(move => Vector3.Distance(move, Turned(bone.Local.Place)) > 1e-4f))
                animation.CreateTranslationChannel(node, moves, true);
        }
    }

    /// <summary>One key a frame, less those that their neighbours give as well.</summary>
    static Dictionary<float,
        T> Keys<T>(Pose[] poses, Clip clip, Func<Pose, T> value, Func<T, T, T, float, bool> isBetween)
    {
        var values = poses.Select(value).ToArray();
        var keys = new Dictionary<float, T>();
        var last = 0;
        for (var i = 0; i < values.Length; i++)
        {
            var isNeeded = i == 0 || i == values.Length - 1;
            // Tries to leave out frame i by drawing a line from the last key to frame i + 1; each
            // frame skipped so far must lie on it, not just i, or small errors would add up. The
            // values 0, 1, 2, 2, 2 keep frames 0, 2 and 4. The last frame is needed anyway, so i +
            // 1 stays within the array.
            for (var k = last + 1; k <= i && !isNeeded; k++)
                isNeeded = !isBetween(values[last], values[k], values[i + 1], (k - last) / (float)(i + 1 - last));
            if (!isNeeded)
                continue;
            keys.Add(i / (float)(values.Length - 1) * clip.Seconds, values[i]);
            last = i;
        }

        return keys;
    }

    /// <summary>
    /// Slerp is what a linear rotation channel does on playback; about half a degree of error is
    /// let through.
    /// </summary>
    static bool IsBetween(Quaternion a, Quaternion b, Quaternion c, float fraction) =>
        MathF.Abs(Quaternion.Dot(Quaternion.Slerp(a, c, fraction), b)) > 0.99999f;

    static bool IsBetween(Vector3 a, Vector3 b, Vector3 c, float fraction) =>
        Vector3.Distance(Vector3.Lerp(a, c, fraction), b) < 0.002f;

    static Vector3 Turned(Vector3 vector) => vector with { X = -vector.X };

    /// <summary>
    /// A mirror in x keeps turns about x and reverses those about y and z.
    /// </summary>
    static Quaternion Turned(Quaternion rotation) => new(rotation.X, -rotation.Y, -rotation.Z, rotation.W);
}
