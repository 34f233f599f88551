using System.Buffers.Binary;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;

namespace Kelmo.Packer;

/// <summary>Opens glTF files, also some that are written a little otherwise than the format wants.</summary>
internal static class GltfReader
{
    /// <summary>The name that the weights of bones have in a file that was read.</summary>
    public const string Weights = "_WEIGHTS_0";

    const string Matrices = "inverseBindMatrices";

    public static ModelRoot Read(byte[] bytes, bool isText)
    {
        var context = ReadContext.Create(static name =>
            throw new InvalidDataException($"its data lies in {name}; save it as one file, .glb"));
        context.JsonPreprocessor = Corrected;

        // Normals whose length is not 1, mostly.
        context.Validation = ValidationMode.TryFix;
        if (isText)
            return context.ReadTextSchema2(new MemoryStream(bytes));
        CheckChunks(bytes);
        return context.ReadBinarySchema2(new MemoryStream(bytes));
    }

    /// <summary>From the space of the mesh to that of each bone. Without any, the mesh counts as it is in each.</summary>
    public static IReadOnlyList<Matrix4x4> BindMatrices(Skin skin) => skin.Extras == null
        ? [.. Enumerable.Repeat(Matrix4x4.Identity, skin.JointsCount)]
        : skin.LogicalParent.LogicalAccessors[(int)skin.Extras].AsMatrix4x4Array();

    /// <summary>The reader takes as much memory as a part asks for, however short the file is.</summary>
    static void CheckChunks(ReadOnlySpan<byte> bytes)
    {
        const int header = 12, chunkHeader = 8;
        for (var at = header; at + chunkHeader <= bytes.Length;)
        {
            var length = BinaryPrimitives.ReadUInt32LittleEndian(bytes[at..]);
            at += chunkHeader;
            if (length > bytes.Length - at)
                throw new InvalidDataException("it is cut off");
            at += (int)length;
        }
    }

    static string Corrected(string text)
    {
        // Some files are filled up with zeros.
        var file = JsonNode.Parse(text.TrimEnd('\0'))!.AsObject();

        // Models are packed without their pictures, and of materials only the names count: what else they say may be wrong.
        file.Remove("images");
        file.Remove("textures");
        foreach (var material in ListIn(file, "materials"))
            foreach (var (name, _) in material!.AsObject().ToArray())
                if (name != "name")
                    material.AsObject().Remove(name);

        foreach (var mesh in ListIn(file, "meshes"))
        {
            // Loose edges and points beside the faces are what artists forget to delete.
            var parts = ListIn(mesh!, "primitives");
            if (parts.Any(HasFaces))
                parts.RemoveAll(static part => !HasFaces(part));

            // The reader refuses vertices that hang on no bone, but leaves weights of another name alone.
            foreach (var channels in parts.Select(static part => part!["attributes"] as JsonObject ?? []))
                foreach (var (name, channel) in channels.ToArray())
                    if (name.StartsWith("WEIGHTS_", StringComparison.Ordinal) && channels.Remove(name))
                        channels["_" + name] = channel;
        }

        // The reader refuses matrices that are off by a last digit, as inverted ones often are: BindMatrices reads them.
        foreach (var skin in ListIn(file, "skins"))
        {
            skin!["extras"] = skin[Matrices]?.DeepClone();
            skin.AsObject().Remove(Matrices);
        }

        var parents = new Dictionary<int, int>();
        var nodes = ListIn(file, "nodes");
        foreach (var node in nodes)
            if (node!["mesh"] == null)
                node.AsObject().Remove("skin");
        for (var i = 0; i < nodes.Count; i++)
            foreach (var child in ListIn(nodes[i]!, "children"))
                parents[(int)child!] = i;
        foreach (var scene in ListIn(file, "scenes"))
            if (scene!["nodes"] is JsonArray listed)
                scene["nodes"] = JsonSerializer.SerializeToNode(listed.Select(node => Top((int)node!)).Distinct());
        return file.ToJsonString();

        // Scenes may begin below the topmost object, which is needed, too. In a damaged file the way up may lead round.
        int Top(int node)
        {
            for (var steps = parents.Count; steps > 0 && parents.TryGetValue(node, out var parent); steps--)
                node = parent;
            return node;
        }
    }

    static bool HasFaces(JsonNode? part) =>
        part!["mode"] is not { } mode || (PrimitiveType)(int)mode >= PrimitiveType.TRIANGLES;

    static JsonArray ListIn(JsonNode part, string name) => part[name]?.AsArray() ?? [];
}
