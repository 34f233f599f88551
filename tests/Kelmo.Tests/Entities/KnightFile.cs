/*
 * Builds a small skinned glTF character in memory and returns it as GLB bytes. Make works in a
 * fixed order: materials, a turned root with a bone for each part, the skin over those bones, then
 * the meshes and a short animation. The index of a part ties it to its bone and, one higher, to
 * its joint in the skin. MakeMesh cuts a part into one box per material, and AddBox writes the
 * vertices and indices through View.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;

namespace Kelmo.Tests;

/// <summary>
/// A character as others make them: arms, body, cape and head are meshes of their own, in two materials, and a rigid
/// helmet sits on a bone. The left arm comes first in the file.
/// </summary>
static class KnightFile
{
    static readonly Part[] knight =
    [
        new("arm_l", new(0.35f, 0.7f, -0.12f), new(0.6f, 1.45f, 0.12f), "cloth"),
        new("arm_r", new(-0.6f, 0.7f, -0.12f), new(-0.35f, 1.45f, 0.12f), "cloth"),
        new("m_knight", new(-0.35f, 0, -0.2f), new(0.35f, 1.5f, 0.2f), "steel"),
        new("m_knight_cape", new(-0.45f, 0.3f, -0.3f), new(0.45f, 1.5f, -0.25f), "cloth"),
        new("head", new(-0.18f, 1.5f, -0.18f), new(0.18f, 1.85f, 0.18f), "cloth"),
        new("helmet", new(-0.22f, 1.75f, -0.22f), new(0.22f, 2, 0.22f), "steel") { IsRigid = true },
    ];

    public static byte[] Make() => Make(knight);

    /// <summary>Each part has a bone of its own.</summary>
    public static byte[] Make(params Part[] parts)
    {
        var file = ModelRoot.CreateModel();
        // Distinct is needed because ToDictionary throws on a repeated key, and several parts
        // share cloth or steel.
        var names = parts.SelectMany(static part => part.Materials).Distinct();
        var materials = names.ToDictionary(static name => name, file.CreateMaterial);
        var scene = file.UseScene(0);
        var root = scene.CreateNode("m_root");
        // A quarter turn about -Z, which takes X to -Y, so the bones do not share the axes of the
        // scene. It has to be set before BindJoints, which derives the inverse bind matrices from
        // where the joints stand at that moment.
        root.LocalTransform = new AffineTransform(null, Quaternion.CreateFromAxisAngle(-Vector3.UnitZ, MathF.PI / 2), null);
        var bones = Array.ConvertAll(parts, part => root.CreateNode("bone_" + part.Name));
        var skin = file.CreateSkin();
        // The root is joint 0, so the bone of part i is joint i + 1, which is the number MakeMesh
        // gets below.
        skin.BindJoints(Matrix4x4.Identity, [root, .. bones]);
        for (var i = 0; i < parts.Length; i++)
        {
            var part = parts[i];
            var node = part.IsRigid ? bones[i].CreateNode(part.Name) : scene.CreateNode(part.Name);
            // A rigid part inherits the turn of the root through its bone; the inverse rotation
            // undoes it, and the box stands upright again.
            if (part.IsRigid)
                node.LocalTransform = new AffineTransform(null, Quaternion.Inverse(root.LocalTransform.Rotation), null);
            else
                node.Skin = skin;
            node.Mesh = MakeMesh(file, part, materials, part.IsRigid ? null : i + 1);
        }

        // Turns the bone of the first part by 0.2 radians within a second. At least one part is
        // needed, as an empty array fails here.
        file.CreateAnimation("idle").CreateRotationChannel(bones[0], new Dictionary<float, Quaternion>
        {
            [0] = Quaternion.Identity,
            [1] = Quaternion.CreateFromAxisAngle(Vector3.UnitY, 0.2f),
        });
        // View makes a buffer for each list, while a GLB carries a single binary chunk, so they
        // are merged before writing.
        file.MergeBuffers();
        return file.WriteGLB().ToArray();
    }

    /// <param name="bone">Moves all of it; none for a rigid one.</param>
    static Mesh MakeMesh(ModelRoot file, Part part, Dictionary<string, Material> materials, int? bone)
    {
        var mesh = file.CreateMesh(part.Name);
        // X and Z keep their full extent and the height is shared out evenly: a part 1.5 high with
        // three materials gets slices of 0.5, starting 0, 0.5 and 1 above Low.
        var slice = (part.High - part.Low) with { Y = (part.High.Y - part.Low.Y) / part.Materials.Length };
        for (var i = 0; i < part.Materials.Length; i++)
        {
            var low = part.Low + Vector3.UnitY * slice.Y * i;
            AddBox(file, mesh.CreatePrimitive(), low, low + slice, bone);
            mesh.Primitives[i].Material = materials[part.Materials[i]];
        }

        return mesh;
    }

    static void AddBox(ModelRoot file, MeshPrimitive box, Vector3 low, Vector3 high, int? bone)
    {
        List<Vector3> corners = [], normals = [];
        List<int> indices = [];
        foreach (var normal in (Vector3[])[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitY, -Vector3.UnitZ])
        {
            // Shifting the components gives an axis at right angles to the normal; for X it is Z.
            // Side cross up is the normal again, so the corners run counterclockwise seen from
            // outside, which glTF takes for the front.
            var side = new Vector3(normal.Y, normal.Z, normal.X);
            var up = Vector3.Cross(normal, side);
            // AddRange reads corners.Count before this face adds its four corners, so the second
            // face gets 4, 5, 6, 4, 6, 7. This has to stay above the inner loop.
            indices.AddRange(new[] { 0, 1, 2, 0, 2, 3 }.Select(corner => corners.Count + corner));
            foreach (var corner in (Vector3[])[normal - side - up, normal + side - up, normal + side + up, normal - side + up])
            {
                // The components of corner are -1 or 1, so this lands on low or high: X from 0.35
                // to 0.6 gives 0.475 plus or minus 0.125.
                corners.Add((low + high) / 2 + corner * (high - low) / 2);
                normals.Add(normal);
            }
        }

        box.SetIndexAccessor(file.CreateAccessor(null));
        box.IndexAccessor.SetIndexData(View(file, indices, BufferMode.ELEMENT_ARRAY_BUFFER), 0, indices.Count,
            IndexEncodingType.UNSIGNED_INT);
        Set("POSITION", DimensionType.VEC3, corners);
        Set("NORMAL", DimensionType.VEC3, normals);
        if (bone is { } joint)
        {
            Set("JOINTS_0", DimensionType.VEC4, corners.ConvertAll(_ => new Vector4(joint, 0, 0, 0)));
            Set("WEIGHTS_0", DimensionType.VEC4, corners.ConvertAll(static _ => Vector4.UnitX));
        }

        void Set<T>(string channel, DimensionType dimension, List<T> values) where T : unmanaged
        {
            var accessor = file.CreateAccessor(null);
            accessor.SetVertexData(View(file, values, BufferMode.ARRAY_BUFFER), 0, values.Count, new AttributeFormat(dimension));
            box.SetVertexAccessor(channel, accessor);
        }
    }

    static BufferView View<T>(ModelRoot file, List<T> values, BufferMode mode) where T : unmanaged =>
        file.UseBufferView(MemoryMarshal.AsBytes(values.ToArray().AsSpan()).ToArray(), 0, null, 0, mode);

    /// <summary>A box from its lowest to its highest corner; several materials lie above each other.</summary>
    public sealed record Part(string Name, Vector3 Low, Vector3 High, params string[] Materials)
    {
        public bool IsRigid { get; init; }
    }
}
