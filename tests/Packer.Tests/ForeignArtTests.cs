using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kelmo.Packer.Tests;

/// <summary>Models and sounds that were made for other games.</summary>
[Collection("Runtime")]
public sealed class ForeignArtTests : GameFolderTests
{
    [Fact]
    public void One_run_names_all_missing_materials_and_each_once()
    {
        Write("material/plate.json", """{ "shader": "Scene/Prop" }""");
        const string both = """{ "mesh": 0 }, { "mesh": 1 }""";
        WriteModel("model/m_cake.gltf", both, ["plate", "cream", "sponge"], ["cream", "cherry", ""]);
        WriteModel("prop/table.gltf", both, ["wood"], ["plate", "cloth"]);
        Write("scene/hall.json", """{ "mesh": "@prop/table.gltf" }""");
        Write("effect/feast.json", """{ "mesh": "@prop/table.gltf" }""");
        Assert.Equal(
            [
                "model/m_cake.gltf: it has the material \"cherry\", but there is no material/cherry.json",
                "model/m_cake.gltf: it has the material \"cream\", but there is no material/cream.json",
                "model/m_cake.gltf: it has the material \"sponge\", but there is no material/sponge.json",
                "model/m_cake.gltf: part1 has a part without a material, or one without a name",
                "prop/table.gltf: it has the material \"cloth\", but there is no material/cloth.json",
                "prop/table.gltf: it has the material \"wood\", but there is no material/wood.json",
            ],
            Assert.Throws<AggregateException>(() => Pack()).InnerExceptions.Select(static mistake => mistake.Message));
    }

    /// <summary>Each mesh is a list of materials, with a triangle for each.</summary>
    void WriteModel(string path, string nodes, params string[][] meshes)
    {
        var triangle = MemoryMarshal.AsBytes((ReadOnlySpan<float>)[0, 0, 0, 0, 0, 1, 1, 0, 0]);
        string[] materials = [.. meshes.SelectMany(static mesh => mesh).Distinct()];
        var places = JsonNode.Parse($"[{nodes}]")!.AsArray();
        Write(path, JsonSerializer.Serialize(new
        {
            asset = new { version = "2.0" },
            scenes = new[] { new { nodes = Enumerable.Range(0, places.Count) } },
            nodes = places,
            materials = materials.Select(static name => new { name }),
            meshes = meshes.Select((mesh, i) => new
            {
                name = $"part{i}",
                primitives = mesh.Select(name => new { attributes = new { POSITION = 0 }, material = Array.IndexOf(materials, name) }),
            }),
            accessors = new[]
            {
                new { bufferView = 0, componentType = 5126, type = "VEC3", count = 3, min = new[] { 0, 0, 0 }, max = new[] { 1, 0, 1 } },
            },
            bufferViews = new[] { new { buffer = 0, byteLength = triangle.Length } },
            buffers = new[]
            {
                new { byteLength = triangle.Length, uri = "data:application/octet-stream;base64," + Convert.ToBase64String(triangle) },
            },
        }));
    }
}
