/*
 * Checks what the packer makes of glTF models: places, corners, bones, clips and the faults it
 * names. A test fills the model of the base class or writes JSON by hand, then goes through Load
 * for whole bundles, GltfModel.Read for the bare data, or a BundleBuilder for a scene or effect
 * that points to a model. Expected numbers reflect the change of axes: X is mirrored, faces turn
 * their corners round, and V counts from the other side. Clips play on a copy of the loaded
 * template, where Advance(0) sets the pose without letting time pass.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.RegularExpressions;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Packer.Tests;

/// <summary>Model files as other tools write them: without names, with matrices, with curves.</summary>
public sealed class ModelTests : ModelFileTests
{
    [Fact]
    public void Parts_without_names_stay_apart_and_keep_their_own_channels()
    {
        var painted = file.CreateMesh();
        AddPart(painted);
        // Only the second part has texture coordinates, so the mesh must fill the gap of the first
        // without shifting these.
        AddPart(painted).SetVertexAccessor("TEXCOORD_0",
            Channel<Vector2>(DimensionType.VEC2, new(0.5f, 0.25f), default, default));
        var node = file.UseScene(0).CreateNode();
        (node.Mesh, node.LocalMatrix) = (painted, Matrix.CreateScale(2) * Matrix.CreateTranslation(1, 2, 3));
        file.DefaultScene.CreateNode().Mesh = file.CreateMesh();
        AddPart(file.LogicalMeshes[1]);

        var thing = Load("model/thing");
        var filters = thing.ComponentsBelow(typeof(MeshFilter), true).Cast<MeshFilter>().ToArray();
        // The two parts of the first mesh become one mesh of 3 + 3 corners; the other mesh,
        // nameless too, must not be mixed up with it.
        Assert.Equal([6, 3], filters.Select(static filter => filter.SharedMesh!.VertexCount));
        // The slice spans the border between the parts: corner 2 belongs to the part without the
        // channel and gets zero, corner 3 is the first of the painted part, where V becomes 1 -
        // 0.25 = 0.75.
        Assert.Equal([default, new Vector2(0.5f, 0.75f)], filters[0].SharedMesh!.GetUvs(0)[2..4]);
        // The matrix is taken apart into place and scale, and the place is mirrored from X = 1 to
        // -1.
        Assert.Equal((new Vector3(-1, 2, 3), new Vector3(2)),
            (filters[0].Transform.LocalPosition, filters[0].Transform.LocalScale));
    }

    [Fact]
    public void Parts_without_bones_leave_those_of_the_others_alone()
    {
        var mesh = file.CreateMesh();
        AddPart(mesh);
        var boned = AddPart(mesh);
        // Each corner has other bones, so the test also sees whether bones travel with their
        // corners when the faces are turned round.
        boned.SetVertexAccessor("JOINTS_0", Channel<Vector4>(DimensionType.VEC4, new(1, 2, 3, 4), new(5), new(6)));
        boned.SetVertexAccessor("WEIGHTS_0", Channel<Vector4>(DimensionType.VEC4, new(0.25f), new(0.25f), new(0.25f)));
        AddPart(mesh);
        var model = GltfModel.Read("model/a.glb", Saved());
        var data = model.MeshData(model.Meshes.Single(), null);
        // Flat faces have corners of their own, clockwise.
        Assert.Equal([.. new ushort[12], 1, 2, 3, 4, 6, 6, 6, 6, 5, 5, 5, 5, .. new ushort[12]], data.Bones);
        // A corner without bones hangs with full weight on bone 0, so that its weights add up to 1
        // like those of the others.
        var alone = Enumerable.Repeat(Vector4.UnitX, 3);
        Assert.Equal([.. alone, .. Enumerable.Repeat(new Vector4(0.25f), 3), .. alone], data.Weights);
    }

    [Fact]
    public void A_picture_may_lie_beside_the_file_and_the_scene_begin_below_the_topmost_object()
    {
        var all = file.UseScene(0).CreateNode("m_all");
        all.LocalMatrix = Matrix.CreateTranslation(0, 5, 0);
        foreach (var name in (string[])["leg", "arm"])
            AddPart(all.CreateNode(name).Mesh = file.CreateMesh(name));
        // The scene now lists the two children as its roots, while their parent stays outside it.
        // The search texts leave out the opening quote of a key, so the replacements begin inside
        // the quotes as well.
        edit = static json => json
            .Replace("""scenes":[{"nodes":[0]""", """scenes":[{"nodes":[1,2]""")
            .Replace("""{"name":"plain"}""", """{"name":"plain","emissiveTexture":{"index":0}}""")
            .Replace("""asset":""", """images":[{"uri":"my%20coat.png"},{"bufferView":0,"mimeType":"image/tga"}],"textures":[{"source":0}],"asset":""");

        // Load must succeed although the picture "my coat.png" is not in the folder; the second
        // picture has a kind that is not usual in glTF, and no texture uses it.
        var top = Load("model/thing").Transform;
        var parts = top.SceneObject.ComponentsBelow<Transform>(inactive: true).Skip(1);
        // Skip(1) drops the transform of the topmost object itself. The parent comes back in
        // although the scene does not list it, since its children would otherwise lose the height
        // of 5.
        Assert.Equal(["thing/m_all", "m_all/leg", "m_all/arm"], parts.Select(static part => $"{part.Parent!.Name}/{part.Name}"));
        Assert.Equal(5, top.Find("m_all/arm")!.Position.Y);
    }

    [Fact]
    public void What_artists_and_programs_leave_behind_does_no_harm()
    {
        // Loose edges beside the faces, an object of nothing else, weights that do not add up to 1, are none or below 0, and a
        // matrix that is a last digit off.
        var coat = file.UseScene(0).CreateNode("cloth");
        // Lines have no faces, so this part must vanish from the mesh, which is why one part with
        // three corners is expected below.
        AddPart(coat.Mesh = file.CreateMesh()).DrawPrimitiveType = PrimitiveType.LINES;
        var faces = AddPart(coat.Mesh);
        faces.SetVertexAccessor("JOINTS_0", Channel<Vector4>(DimensionType.VEC4, default, default, default));
        // The weights are written as colours and renamed by the edit below. Their sums are 0.875,
        // 0 and no number at all.
        faces.SetVertexAccessor("COLOR_0",
            Channel(DimensionType.VEC4, new Vector4(0.75f, 0.125f, 0, 0), default, new Vector4(float.NaN, 1, -0.9f, 0)));
        file.DefaultScene.CreateNode("cloth");
        file.CreateSkin().BindJoints(file.DefaultScene.CreateNode("bone"));
        // The last element lies one float step below 1. The edit puts the index of this accessor
        // in place of the one that BindJoints made.
        var matrix = Channel(DimensionType.MAT4, Matrix.Identity with { M44 = MathF.BitDecrement(1) }).LogicalIndex;
        // Both nodes named "cloth" lose their name and get the skin instead, also the one that has
        // no mesh; the latter must not become a renderer.
        edit = json => Regex.Replace(json, "inverseBindMatrices\":[0-9]+", $"inverseBindMatrices\":{matrix}")
            .Replace("COLOR_0", "WEIGHTS_0").Replace("\"name\":\"cloth\"", "\"skin\":0");

        var mesh = Assert.Single(Load("model/thing").ComponentsBelow<SkinnedMeshRenderer>(inactive: true)).SharedMesh!;
        Assert.Equal((1, 3), (mesh.PartCount, mesh.VertexCount));
        // Absolute values count, since a plain sum would let bad weights through: 1 and -0.9
        // divided by their sum 0.1 give 10 and -9, which still add up to 1.
        Assert.All(mesh.BoneWeights, static bones => Assert.Equal(1, Vector4.Dot(Vector4.Abs(bones.Weights), Vector4.One)));
    }

    [Fact]
    public void A_scene_shows_each_mesh_where_its_file_does()
    {
        var tower = file.UseScene(0).CreateNode("tower");
        AddPart(tower.Mesh = file.CreateMesh("tower"));
        var sails = tower.CreateNode("sails");
        (sails.Mesh, sails.LocalMatrix) = (file.CreateMesh("sails"), Matrix.CreateTranslation(1, 5, 2));
        AddPart(sails.Mesh);

        // What is turned below an uneven scale has no right angles any more. Where nobody sees it, the object stands by itself.
        foreach (var (name, scale) in (ReadOnlySpan<(string, float)>)[("beam", 3), ("lath", 1.02f)])
        {
            var wall = file.DefaultScene.CreateNode("wall");
            wall.LocalMatrix = Matrix.CreateScale(scale, 1, 1);
            var beam = wall.CreateNode(name);
            beam.LocalMatrix = Matrix.CreateRotationZ(MathF.PI / 4);
            AddPart(beam.Mesh = file.CreateMesh(name));
        }

        // Where bones hold something in other units, it stands where they do, else at its own place, also if they hide it at rest.
        var gate = file.DefaultScene.CreateNode("gate");
        gate.LocalMatrix = Matrix.CreateTranslation(0, 4, 0);
        foreach (var (name, unit) in (ReadOnlySpan<(string, float)>)[("flag", 0.01f), ("banner", 2), ("mist", 0.0001f)])
        {
            var flag = gate.CreateNode(name);
            var cloth = AddPart(flag.Mesh = file.CreateMesh(name));
            cloth.SetVertexAccessor("JOINTS_0", Channel<Vector4>(DimensionType.VEC4, default, default, default));
            cloth.SetVertexAccessor("WEIGHTS_0", Channel(DimensionType.VEC4, Vector4.UnitX, Vector4.UnitX, Vector4.UnitX));
            flag.Skin = file.CreateSkin();
            // The matrix says where the mesh lies while the bones rest: shrunk or grown by the
            // unit, at (0, 0, 3), independent of the gate's height of 4.
            flag.Skin.BindJoints(Matrix.CreateScale(unit) * Matrix.CreateTranslation(0, 0, 3), sails.CreateNode("pole"));
        }

        Directory.CreateDirectory(Path.Combine(folder, "prop"));
        // This test saves the file itself instead of through Saved, so the buffers must be merged
        // here and an edit would have no effect.
        file.MergeBuffers();
        file.SaveGLB(Path.Combine(folder, "prop/mill.glb"));
        Directory.CreateDirectory(Path.Combine(folder, "effect"));
        File.WriteAllText(Path.Combine(folder, "effect/mill.json"), """{ "mesh": "@prop/mill.glb", "copies": [[7, 0, 0]] }""");
        var sources = new SourceReader(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder));
        var mill = Bundle.Open(new BundleBuilder("effect/mill", sources).Build(["effect/mill.json"]))!.Load<SceneObject>("mill")!;

        Assert.Equal(1, mill.Transform.ChildCount);
        var copy = mill.Transform.GetChild(0);
        // The tower's mesh sits on the copy itself, and the other objects lie below it without a
        // "tower" in their paths.
        Assert.NotNull(copy.FindComponent<MeshFilter>());
        // The sails' X of 1 is mirrored to -1 and the copy stands at 7, which makes 6.
        Assert.Equal(new Vector3(6, 5, 2), copy.Find("sails")!.Position);
        // The flag stands where its bones hold it: (0, 0, 3) moved by 7, without the height of the
        // gate.
        Assert.Equal(0, Vector3.Distance(new Vector3(7, 0, 3), copy.Find("flag")!.Position), 1e-5f);
        foreach (var name in (string[])["banner", "mist"])
            Assert.Equal((new Vector3(7, 4, 0), Vector3.One), (copy.Find(name)!.Position, copy.Find(name)!.LossyScale));
        Assert.NotNull(copy.Find("lath"));
        // The file's corner (1, 0, 0) is (-1, 0, 0) after mirroring. Turned by 45 degrees it lies
        // at 0.707 in both axes; the wall stretches X to 2.121, mirroring makes it negative, and
        // from 7 this leaves 4.879.
        var corner = copy.Find("wall/beam")!.LocalToWorldMatrix.PointAffine(-Vector3.UnitX);
        Assert.Equal(0, Vector3.Distance(new Vector3(7 - 3 * MathF.Sqrt(0.5f), MathF.Sqrt(0.5f), 0), corner), 1e-5f);
    }

    /// <summary>
    /// The plain triangle looks along Z. Turned by 90 degrees about X it looks down; by -90 it
    /// looks up, but with sides of length 1 it is too small to walk on. Each case must give its own
    /// reason.
    /// </summary>
    [Theory]
    [InlineData(90, "all faces on the layer LayerGround look down")]
    [InlineData(-90, "nobody finds room to walk")]
    public void Ground_on_which_nobody_can_walk_is_named_with_the_reason(int angle, string expected)
    {
        AddPart(file.CreateMesh());
        file.MergeBuffers();
        Directory.CreateDirectory(Path.Combine(folder, "scene/land"));
        file.SaveGLB(Path.Combine(folder, "scene/land/floor.glb"));
        File.WriteAllText(Path.Combine(folder, "scene/land.json"), $$"""
            { "layer": "LayerGround", "rotation": [{{angle}}, 0, 0],
              "components": [{ "type": "MeshCollider", "Mesh": "@scene/land/floor.glb" }] }
            """);
        var sources = new SourceReader(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder));
        new BundleBuilder("scene/land", sources).Build(["scene/land.json"]);
        // Such ground is no fault: Build succeeds, and exactly one warning tells of it.
        Assert.Contains(expected, Assert.Single(sources.Warnings));
    }

    [Fact]
    public void People_walk_on_ground_whose_collider_names_a_whole_model()
    {
        // The order of the corners makes the triangle look up, and with sides of 9 it has room to
        // walk, unlike the small one in the test before.
        AddPart(file.UseScene(0).CreateNode("m_floor").Mesh = file.CreateMesh(), default, new(0, 0, 9), new(9, 0, 0));
        // The result is not needed; the call writes the model file to which land.json points, and
        // opens its bundle.
        Load("model/m_floor");
        Directory.CreateDirectory(Path.Combine(folder, "scene"));
        File.WriteAllText(Path.Combine(folder, "scene/land.json"), """
            { "layer": "LayerGround", "mesh": "@model/m_floor.glb",
              "components": [{ "type": "MeshCollider", "Mesh": "@model/m_floor.glb" }] }
            """);
        var sources = new SourceReader(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder));
        var land = Bundle.Open(new BundleBuilder("scene/land", sources).Build(["scene/land.json"]))!;
        Assert.NotNull(land.Load<NavigationMesh>("land"));
        // A whole model is no mesh, so the collider gets a warning, yet the navigation mesh is
        // made all the same.
        Assert.EndsWith("m_floor.glb is no Mesh", Assert.Single(sources.Warnings), StringComparison.Ordinal);
    }

    [Fact]
    public void A_clip_moves_the_bone_and_not_the_mesh_beside_it_that_bears_its_name()
    {
        var armature = file.UseScene(0).CreateNode("armature");
        // Two siblings share the name, and the one with the mesh comes first, so a search by path
        // alone would move the wrong one. The skin marks the second as a bone.
        AddPart(armature.CreateNode("leg/left").Mesh = file.CreateMesh());
        var bone = armature.CreateNode("leg/left");
        file.CreateSkin().BindJoints(bone);
        file.CreateAnimation("kick").CreateTranslationChannel(bone, new Dictionary<float, Vector3> { [0] = Vector3.UnitY });

        var thing = (SceneObject)EngineObject.Copy(Load("model/thing"));
        thing.FindComponent<Animator>()!.Advance(0);
        // The slash in the name has become an underscore, since it would otherwise part the path
        // into two objects.
        Assert.Equal(Vector3.UnitY, thing.Transform.Find("armature/leg_left")!.Position);
        Assert.Equal(default, thing.FindComponentBelow<MeshFilter>()!.Transform.Position);
    }

    [Fact]
    public void Clips_begin_with_their_first_key_and_follow_curves_and_jump_where_the_file_does()
    {
        var node = file.UseScene(0).CreateNode("leg");
        var clip = file.CreateAnimation();
        // Each key holds the incoming tangent, the value and the outgoing tangent. With all
        // tangents zero the movement starts and ends softly.
        clip.CreateTranslationChannel(node, new Dictionary<float, (Vector3, Vector3, Vector3)>
        {
            [0.05f] = default,
            [1.05f] = (default, Vector3.UnitY, default),
        });
        // Without linear steps the scale holds its value until the next key and then jumps.
        clip.CreateScaleChannel(node, new Dictionary<float, Vector3> { [0.05f] = Vector3.One, [1.05f] = new(3) }, linear: false);

        var thing = (SceneObject)EngineObject.Copy(Load("model/thing"));
        var leg = thing.Transform.Find("leg")!;
        var animator = thing.FindComponent<Animator>()!;
        animator.Play("clip", 0, 0.25f);
        animator.Advance(0);
        // At a quarter of the way the curve gives 3 * 0.25² - 2 * 0.25³ = 0.15625, where a
        // straight line would give 0.25. Had the empty 0.05 seconds stayed in the clip, it would
        // be about 0.116, beyond the tolerance.
        Assert.Equal(0.15625f, leg.LocalPosition.Y, 0.01f);
        Assert.Equal(1, leg.LocalScale.X, 1e-3f);
        animator.Play("clip", 0, 1);
        animator.Advance(0);
        Assert.Equal((1f, 3f), (leg.LocalPosition.Y, leg.LocalScale.X));
    }

    /// <summary>
    /// The first number is the expected length, the others are the key times. A start at 0.04 is
    /// cut: 1.04 - 0.04 = 1. A start at 3 is cut if the second key follows 0.04 later, 4 - 3 = 1,
    /// but stays if it follows 0.5 later, which leaves 4. A lone key at 0.04 keeps its time.
    /// </summary>
    [Theory]
    [InlineData(1f, 0.04f, 0.54f, 1.04f)]
    [InlineData(1f, 3f, 3.04f, 4f)]
    [InlineData(4f, 3f, 3.5f, 4f)]
    [InlineData(0.04f, 0.04f)]
    public void Only_time_before_a_clip_that_nobody_meant_is_left_out(float length, params float[] keys)
    {
        file.CreateAnimation("turn").CreateTranslationChannel(
            file.UseScene(0).CreateNode("lid"), keys.ToDictionary(static time => time, static time => new Vector3(time)));
        Assert.Equal(length, Load("model/thing").FindComponent<Animator>()!.Controller!.Clips[0].Length, 1e-5f);
    }

    [Fact]
    public void Models_appear_in_the_first_clip_of_their_file()
    {
        var node = file.UseScene(0).CreateNode("lid");
        foreach (var clip in (string[])["fall", "idle"])
            file.CreateAnimation(clip).CreateTranslationChannel(
                node, new Dictionary<float, Vector3> { [0] = new(clip.Length), [1] = default });

        var thing = (SceneObject)EngineObject.Copy(Load("model/thing"));
        // Nothing calls Play, so the state after this step is the one in which the controller
        // begins.
        thing.FindComponent<Animator>()!.Advance(0);
        Assert.True(thing.FindComponent<Animator>()!.CurrentState(0).IsName("fall"));
    }

    [Fact]
    public void A_text_file_without_normals_has_flat_faces()
    {
        // Two triangles that share an edge: one lies on the ground, the other stands on it.
        float[] points = [0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1, 0];
        // Four points of 12 bytes make 48, and the six one-byte indices follow, as the two buffer
        // views below say. The order 0, 2, 1 makes the first face look up along Y, and 0, 1, 3 the
        // second along Z.
        byte[] data = [.. MemoryMarshal.AsBytes(points.AsSpan()), 0, 2, 1, 0, 1, 3];
        var text = $$"""
            { "asset": { "version": "2.0" }, "materials": [{ "name": "plain" }],
              "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0 }, "indices": 1, "material": 0 }] }],
              "accessors": [
                { "bufferView": 0, "componentType": 5126, "type": "VEC3", "count": 4, "min": [0, 0, 0], "max": [1, 1, 1] },
                { "bufferView": 1, "componentType": 5121, "type": "SCALAR", "count": 6 }],
              "bufferViews": [
                { "buffer": 0, "byteOffset": 0, "byteLength": 48 }, { "buffer": 0, "byteOffset": 48, "byteLength": 6 }],
              "buffers": [{ "byteLength": 54, "uri": "DATA" }] }
            """;
        var model = Read("data:application/octet-stream;base64," + Convert.ToBase64String(data));
        var mesh = model.MeshData(model.Meshes.Single(), null);
        // Corners on the shared edge need a normal for each face, so four points become six
        // corners, and nothing is shared any more.
        Assert.Equal([0, 1, 2, 3, 4, 5], mesh.Parts[0]);
        Assert.Equal([.. Enumerable.Repeat(Vector3.UnitY, 3), .. Enumerable.Repeat(Vector3.UnitZ, 3)], mesh.Normals);
        // Read gets only the bytes of the text file and cannot reach a second one, so it must name
        // the file that is missing instead.
        Assert.Contains("its data lies in points.bin", Assert.Throws<SourceException>(() => Read("points.bin")).Message);

        GltfModel Read(string buffer) =>
            GltfModel.Read("prop/fold.gltf", Encoding.UTF8.GetBytes(text.Replace("DATA", buffer)));
    }

    [Fact]
    public void A_damaged_model_is_refused_before_it_takes_memory()
    {
        var clip = file.CreateAnimation("endless");
        // Two keys are enough for a clip of a billion seconds; whoever samples it at even steps
        // would fill the memory.
        clip.CreateTranslationChannel(file.UseScene(0).CreateNode("leg"), new Dictionary<float, (Vector3, Vector3, Vector3)>
        {
            [0] = default,
            [1e9f] = (default, Vector3.UnitY, default),
        });
        var endless = Saved();
        // The length of the JSON chunk is stored lowest byte first, so 0x70 at its end claims
        // about 1.9 billion bytes, while four follow.
        byte[] cut = [.. "glTF"u8, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x70, .. "JSON"u8, .. "{}  "u8];
        // Counted for this thread alone, so that other tests do not disturb it, and after both
        // inputs have been made. The limit below is 16 MiB for both refusals together.
        var before = GC.GetAllocatedBytesForCurrentThread();
        foreach (var (bytes, fault) in (ReadOnlySpan<(byte[], string)>)[(endless, "endless lasts"), (cut, "cut off")])
            Assert.Contains(fault, Assert.Throws<SourceException>(() => GltfModel.Read("model/a.glb", bytes)).Message);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 16 << 20);
    }

    [Theory]
    [InlineData("KHR_draco_mesh_compression")]
    [InlineData("EXT_meshopt_compression")]
    public void A_model_with_compressed_meshes_is_to_be_saved_without(string extension)
    {
        // The accessor has no buffer view, and there is no data at all: the name of the extension
        // must be enough for the refusal, before any corner is read.
        var text = $$"""
            { "asset": { "version": "2.0" }, "extensionsUsed": ["{{extension}}"], "extensionsRequired": ["{{extension}}"],
              "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0 } }] }],
              "accessors": [{ "componentType": 5126, "type": "VEC3", "count": 3, "min": [0, 0, 0], "max": [1, 1, 1] }] }
            """;
        Assert.Equal(
            "prop/a.gltf: its meshes are compressed; save it without compression",
            Assert.Throws<SourceException>(() => GltfModel.Read("prop/a.gltf", Encoding.UTF8.GetBytes(text))).Message);
    }
}
