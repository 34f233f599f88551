/*
 * Writes small glTF models, JSON objects and wave files, packs them, and checks the errors and
 * warnings of the packer. Some tests also open the packed bundles to see which mesh a collider got
 * and on which layer it lies. WriteModel names its meshes part0, part1 and so on, and these names
 * return after the # in paths, in the warnings and as names of child objects. Tests that go
 * through Packed leave bundles open in the shared runtime, so they end with Runtime.Reset.
 */
using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

/// <summary>Models and sounds that were made for other games.</summary>
[Collection("Runtime")]
public sealed class ForeignArtTests : GameFolderTests
{
    [Fact]
    public void One_run_names_all_missing_materials_and_each_once()
    {
        // Only plate gets a file. Cream is in both meshes of the cake, and two JSON files use the
        // table, but each missing material is expected once per model. The empty name in the
        // second mesh leads to the message about part1.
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

    /// <summary>
    /// In each case the collider at fault is in the second line of the JSON, hence "(2)". The first
    /// has two colliders with the same mistake but expects a single warning. In the second the file
    /// lifts part1 by 1, while the collider sits on a child without that shift. In the third the
    /// collider names no mesh and its own object draws none, only a child does.
    /// </summary>
    [Theory]
    [InlineData("""{ "mesh": 0, "scale": [20, 20, 20] }""",
        """
        { "mesh": "@prop/land.gltf", "components": [
            { "type": "MeshCollider", "Mesh": "@prop/land.gltf" },
            { "type": "MeshCollider", "Mesh": "@prop/land.gltf" }] }
        """, "land.json(2): part0 is moved, turned or scaled in prop/land.gltf, but not where it is solid")]
    [InlineData("""{ "mesh": 0 }, { "mesh": 1, "translation": [0, 1, 0] }""",
        """
        { "mesh": "@prop/land.gltf", "children": [
            { "components": [{ "type": "MeshCollider", "Mesh": "@prop/land.gltf#part1" }] }] }
        """, "land.json(2): part1 is moved")]
    [InlineData("""{ "mesh": 0 }""",
        """
        { "children": [{ "mesh": "@prop/land.gltf" }],
          "components": [{ "type": "MeshCollider" }] }
        """, "land.json(2): the MeshCollider is solid nowhere")]
    public void What_is_solid_elsewhere_than_it_is_drawn_is_named(string nodes, string land, string expected)
    {
        WriteLand(nodes, land);
        Assert.Contains(expected, Assert.Single(Pack().Warnings), StringComparison.Ordinal);
    }

    /// <summary>
    /// An object's collider must get the very mesh that its MeshFilter draws. A scale of 20 passes
    /// here because the collider names no mesh; the same scale is warned about above, where it
    /// does. Shifts as small as 1e-6 count as none.
    /// </summary>
    [Theory]
    [InlineData("""{ "mesh": 0 }, { "mesh": 0, "translation": [0, 1, 0] }, { "mesh": 1, "translation": [0, 1, 0] }""", "")]
    [InlineData("""{ "mesh": 0, "translation": [0, 1e-6, 0], "scale": [1, 0.999999, 1] }""", "")]
    [InlineData("""{ "mesh": 0 }, { "mesh": 1, "translation": [0, 1, 0] }""", "#part1")]
    [InlineData("""{ "mesh": 0 }, { "mesh": 1 }""", "", """, "Mesh": "@prop/land.gltf#part0" """)]
    [InlineData("""{ "mesh": 0, "scale": [20, 20, 20] }, { "mesh": 1 }""", "")]
    public void What_an_object_draws_is_solid_whether_its_collider_names_it_or_not(string nodes, string part, string named = "")
    {
        WriteLand(nodes, $$"""
            { "mesh": "@prop/land.gltf{{part}}", "layer": "LayerGround", "components": [{ "type": "MeshCollider"{{named}} }] }
            """);
        var land = Packed();
        var solid = Assert.IsType<MeshCollider>(Assert.Single(land.ComponentsBelow(typeof(MeshCollider), true)));
        // A missing mesh on both sides would pass the comparison below, so null is ruled out
        // first.
        Assert.NotNull(solid.Mesh);
        Assert.Same(solid.FindComponent<MeshFilter>()!.SharedMesh, solid.Mesh);
        Assert.Equal(land.Layer, solid.SceneObject.Layer);
        Runtime.Reset();
    }

    [Fact]
    public void Scripts_find_a_mesh_below_its_object_however_little_its_file_moves_it()
    {
        // Ground vanishes early in the distance: only what comes after the layer is on it.
        WriteLand("""{ "mesh": 0, "scale": [1, 0.9999999, 1] }""", """{ "mesh": "@prop/land.gltf", "layer": "LayerGround" }""");
        var land = Packed();
        // The child keeps layer 0 although its parent is on LayerGround, so the layer is not
        // handed down to it.
        Assert.Equal(0, land.Transform.Find("part0")!.SceneObject.Layer);
        Assert.NotEqual(0, land.Layer);
        Runtime.Reset();
    }

    /// <summary>
    /// The file lifts part1 by 1 and scales it by 20. The first case draws and collides with part1
    /// on one object, the second draws nothing at all, and the third draws part1 again at the
    /// collider's own place. In the fourth the child repeats the shift and scale of the file, so
    /// its collider meets the part1 that its parent draws.
    /// </summary>
    [Theory]
    [InlineData("", """{ "mesh": "@prop/land.gltf#part1", "components": [SOLID] }""")]
    [InlineData("", """{ "components": [SOLID] }""")]
    [InlineData("@prop/land.gltf", """{ "mesh": "@prop/land.gltf#part1", "position": [5, 0, 0], "components": [SOLID] }""")]
    [InlineData("@prop/land.gltf", """{ "position": [0, 1, 0], "scale": 20, "components": [SOLID] }""")]
    public void What_is_solid_where_it_is_drawn_is_not_named(string drawn, string solid)
    {
        var mesh = drawn.Length > 0 ? $"\"mesh\": \"{drawn}\"," : "";
        solid = solid.Replace("SOLID", """{ "type": "MeshCollider", "Mesh": "@prop/land.gltf#part1" }""");
        // The shift and turn of the outer object apply to what is drawn and to what is solid
        // alike, so they must not cause a warning.
        WriteLand("""{ "mesh": 0 }, { "mesh": 1, "translation": [0, 1, 0], "scale": [20, 20, 20] }""",
            $$"""{ {{mesh}} "position": [7, 0, 0], "rotation": [0, 30, 0], "children": [{{solid}}] }""");
        Assert.Empty(Pack().Warnings);
    }

    [Fact]
    public void Only_music_that_would_stop_the_game_is_named()
    {
        // Of three files one is named: 61 seconds below sound is too long, 60 seconds is just
        // within the limit, and 61 seconds below resources is let through.
        WriteWave("sound/music.wav", 61);
        WriteWave("sound/voice/speech.wav", 60);
        WriteWave("resources/music.wav", 61);
        Assert.StartsWith("sound/music.wav: a wave file of more than a minute", Assert.Single(Pack().Warnings));
    }

    /// <summary>
    /// Packs without warnings, then loads the land from the written package. The runtime is emptied
    /// first, and the shared bundles are opened before the one that uses them.
    /// </summary>
    SceneObject Packed()
    {
        Assert.Empty(Pack().Warnings);
        Runtime.Reset();
        foreach (var name in (string[])["shaders", "common", "props"])
            Bundle.Open(InPackage(PackageLayout.Bundle(name)));
        return Bundle.Open(InPackage(PackageLayout.Bundle("effect/land")))!.Load<SceneObject>("land")!;
    }

    /// <summary>
    /// Two meshes of one grass triangle each. The material has a file, so a warning can only come
    /// from the nodes or the land.
    /// </summary>
    void WriteLand(string nodes, string land)
    {
        Write("material/grass.json", """{ "shader": "Scene/Prop" }""");
        WriteModel("prop/land.gltf", nodes, ["grass"], ["grass"]);
        Write("effect/land.json", land);
    }

    /// <summary>Each mesh is a list of materials, with a triangle for each.</summary>
    void WriteModel(string path, string nodes, params string[][] meshes)
    {
        var triangle = MemoryMarshal.AsBytes((ReadOnlySpan<float>)[0, 0, 0, 0, 0, 1, 1, 0, 0]);
        // Primitives refer to materials by index, so each name is listed once and both meshes can
        // point to the same entry.
        string[] materials = [.. meshes.SelectMany(static mesh => mesh).Distinct()];
        // Callers pass the nodes as a bare list, which becomes an array only here. Each of them is
        // made a root of the scene.
        var places = JsonNode.Parse($"[{nodes}]")!.AsArray();
        // All primitives share the one triangle, embedded in the file as base64, so the model
        // needs no second file. What tells the meshes apart is their name and their materials.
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

    /// <summary>One channel with 1000 samples a second, of 8 bits each.</summary>
    void WriteWave(string path, int seconds)
    {
        byte[] format = [16, 0, 0, 0, 1, 0, 1, 0, 0xE8, 3, 0, 0, 0xE8, 3, 0, 0, 1, 0, 8, 0];
        // One byte for each sample: 61 seconds make 61000 bytes, and the size written after "data"
        // is taken from this array.
        var samples = new byte[seconds * 1000];
        File.WriteAllBytes(Place(path),
            [.. "RIFF0000WAVEfmt "u8, .. format, .. "data"u8, .. BitConverter.GetBytes(samples.Length), .. samples]);
    }
}
