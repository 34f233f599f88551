/*
 * Builds textures, meshes, shaders and materials from the bytes of an asset source. Textures and
 * meshes are parsed by TextureData and MeshData first and then handed to engine objects, while a
 * shader is read from UTF-8 text. A material is a record matched by field name, whose shader is
 * looked up during the loop and set after it; ReadValues handles the nested record of shader
 * values.
 */
using System.Text;

namespace Kelmo.Engine;

/// <summary>Makes what the renderer draws with out of stored data.</summary>
internal static class DrawingReaders
{
    public static Texture2D Texture(AssetSource source)
    {
        using var reader = source.Reader();
        var data = TextureData.Read(reader);
        // Mips matter to the filter of smooth pictures alone: smooth with mips is trilinear,
        // smooth without is bilinear, and the rest is point.
        var texture = new Texture2D(new Picture(data.Width, data.Height, TextureFormat.Rgba32, data.Pixels), data.HasMips)
        {
            FilterMode = !data.IsSmooth ? FilterMode.Point : data.HasMips ? FilterMode.Trilinear : FilterMode.Bilinear,
            WrapMode = data.Repeats ? TextureWrapMode.Repeat : TextureWrapMode.Clamp,
        };
        texture.Apply(updateMips: true, makeUnreadable: !data.IsReadable);
        return texture;
    }

    public static Mesh Mesh(AssetSource source)
    {
        using var reader = source.Reader();
        var data = MeshData.Read(reader);
        var mesh = new Mesh { Vertices = data.Positions, Normals = data.Normals, BindPoses = data.BindPoses };
        mesh.SetUvs(0, data.Uvs);
        mesh.SetUvs(1, data.SecondUvs);
        // The lowest byte comes first: 0xFF204080 becomes Colour32(0x80, 0x40, 0x20, 0xFF).
        mesh.Colours =
            Array.ConvertAll(data.Colours,
            static bits => new Colour32((byte)bits, (byte)(bits >> 8), (byte)(bits >> 16), (byte)(bits >> 24)));
        // Vertex 2 takes bones 8 to 11. Where the two lengths do not fit together the mesh gets no
        // bone weights, and reading goes on.
        if (data.Bones.Length == data.Weights.Length * 4)
            mesh.BoneWeights = [.. data.Weights.Select((weights, i) =>
                new BoneWeight(data.Bones[i * 4], data.Bones[i * 4 + 1], data.Bones[i * 4 + 2], data.Bones[i * 4 + 3],
                    weights))];
        // A mesh without index lists still has one part. The count is set before the loop hands
        // over triangles by part number.
        mesh.PartCount = Math.Max(1, data.Parts.Length);
        for (var i = 0; i < data.Parts.Length; i++)
            mesh.SetTriangles(data.Parts[i], i);
        // Bounds are not stored, so they are worked out once the vertices are there.
        mesh.RecalculateBounds();
        return mesh;
    }

    public static Shader Shader(AssetSource source) =>
        Engine.Shader.Read(Encoding.UTF8.GetString(source.Bytes), source.Name);

    /// <summary>A material whose shader is not loaded draws as broken until somebody gives it one.</summary>
    public static Material Material(AssetSource source)
    {
        // Starting with the broken shader gives the material one even when neither field below
        // leads to a shader.
        var material = new Material(Runtime.Current.Rendering.Shaders.Broken);
        var value = RecordData.Read(source);
        var (name, shader) = ("", default(Shader));
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "shader":
                    name = value.Text();
                    shader = Engine.Shader.Find(name ?? "");
                    break;
                // The reference counts when the name found nothing; otherwise this case does not
                // match and the field is skipped. This relies on the name standing first, since a
                // later name would replace what the reference gave.
                case "source" when shader == null:
                    shader = value.Reference<Shader>();
                    break;
                case "queue":
                    material.RenderQueue = value.Int();
                    break;
                case "keywords":
                    for (var count = value.List(); count > 0; count--)
                        material.EnableKeyword(value.Text()!);
                    break;
                case "values":
                    ReadValues(material, ref value);
                    break;
                default:
                    value.Skip();
                    break;
            }
        }

        if (shader == null)
            EngineLog.Write($"{source.Name}: there is no shader {name}", LogKind.Warning);
        else
            material.Shader = shader;
        return material;
    }

    /// <summary>
    /// The reader comes by reference, so that the caller goes on behind the values. What is stored
    /// decides the kind of a value: a number, a reference to a texture, or else a colour.
    /// </summary>
    static void ReadValues(Material material, ref ValueReader value)
    {
        for (var count = value.Record(); count > 0; count--)
        {
            var name = value.Field();
            if (value.IsNumber)
                material.SetFloat(name, value.Float());
            else if (value.IsReference)
                material.SetTexture(name, value.Reference<Texture>());
            else
                material.SetColour(name, value.Colour());
        }
    }
}
