/*
 * Builds small glTF characters in code, packs and loads them through the inherited Load, and
 * checks the scene objects against the same character in metres or against positions computed from
 * the file. Add places nodes, Dress binds a triangle to the places that its bones have at that
 * moment, and Pose stops an animator in the middle of a clip. Corners and FactsOf then measure the
 * result in world space. The tests and helpers share the inherited fields file and edit, which
 * must be set before Load.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;
using Matrix = System.Numerics.Matrix4x4;
using Node = SharpGLTF.Schema2.Node;

namespace Kelmo.Packer.Tests;

/// <summary>Meshes on bones, as many programs write them: in centimetres, in several parts.</summary>
public sealed class ArmatureTests : ModelFileTests
{
    /// <summary>Its weight; the first one has the rest.</summary>
    const float SecondBone = 0.75f;

    /// <summary>How a program may write the same character.</summary>
    /// <param name="Above">The scale of the object that holds everything.</param>
    /// <param name="Armature">The scale of the armature.</param>
    /// <param name="Bone">The scale of the first bone.</param>
    /// <param name="Mesh">The metres that 1 means in the mesh.</param>
    /// <param name="Hung">The metres that 1 means in what hangs on the bones.</param>
    public sealed record Form(
        float Above = 1, float Armature = 1, float Bone = 1, float Mesh = 1, float Hung = 1, bool IsMeshBelow = false);

    /// <summary>
    /// The scales of the bones and the unit of the mesh vary separately. In the fourth form 0.1 ×
    /// 0.1 makes bones of 0.01, in the fifth 100 × 0.01 gives 1 again. Where Hung stays 1 on bones
    /// of 0.01, the helmet has the scale 1 / 0.01 = 100, which undoes theirs.
    /// </summary>
    public static TheoryData<Form> Forms =>
    [
        new Form(Armature: 0.01f, Mesh: 0.01f, Hung: 0.01f, IsMeshBelow: true),
        new Form(Armature: 0.01f),
        new Form(Above: 0.01f, Mesh: 0.01f, Hung: 0.01f),
        new Form(Above: 0.1f, Armature: 0.1f, Mesh: 0.01f),
        new Form(Above: 100, Armature: 0.01f, IsMeshBelow: true),
        new Form(Bone: 0.0254f, Mesh: 0.0254f, Hung: 0.0254f),
    ];

    [Theory]
    [MemberData(nameof(Forms))]
    public void A_character_in_other_units_is_packed_like_one_in_metres(Form form)
    {
        var metres = Character(new Form(), "model/metres");
        var others = Character(form, "model/others");
        foreach (var clip in (string[])["stand", "wave"])
        {
            var (expected, actual) = (FactsOf(metres, clip), FactsOf(others, clip));
            // Names are compared first, since Zip pairs by position and would silently drop
            // surplus facts.
            Assert.Equal(expected.Select(static fact => fact.Name), actual.Select(static fact => fact.Name));
            foreach (var ((name, wanted), (_, found)) in expected.Zip(actual))
                Assert.True(Vector3.Distance(wanted, found) < 1e-4f, $"{clip}: {name} is {found} in place of {wanted}");
        }
    }

    [Theory]
    [InlineData(0.5f)]
    [InlineData(1.1f)]
    public void What_hangs_on_a_character_grows_with_its_armature(float scale)
    {
        var coat = Character(new Form(), "model/plain").FindComponentBelow<SkinnedMeshRenderer>()!.Bounds;
        var grown = Character(new Form(Armature: scale), "model/grown");
        // A factor such as 0.5 is a real size and must stay on the arm, unlike the 0.01 in Forms,
        // which must disappear. The coat keeps its size either way, because Dress binds it after
        // the armature was scaled.
        Assert.Equal(scale, grown.ComponentsBelow<Transform>().Single(static part => part.Name == "arm").LossyScale.X, 1e-5f);
        Assert.Equal(0, Vector3.Distance(coat.Size, grown.FindComponentBelow<SkinnedMeshRenderer>()!.Bounds.Size), 1e-4f);
    }

    [Theory]
    [InlineData(0.0001f)]
    [InlineData(0.01f)]
    public void What_hangs_on_a_character_that_appears_out_of_nothing_has_its_size(float scale)
    {
        var body = Add(file.UseScene(0), "m_root", Vector3.Zero, scale);
        Dress(Add(file.DefaultScene, "m_coat", Vector3.Zero, 1), 1, body, body);
        // The body rests at the tiny scale and reaches 1 after one second, which is where
        // Advance(1) takes it. Its scale must then be exactly 1, so the scale at rest may not be
        // divided out like a unit.
        file.CreateAnimation("appear").CreateScaleChannel(body, Keys(new Vector3(scale), Vector3.One));
        var ghost = (SceneObject)EngineObject.Copy(Load("model/ghost"));
        ghost.FindComponent<Animator>()!.Advance(1);
        Assert.Equal(Vector3.One, ghost.Transform.Find("m_root")!.LossyScale);
    }

    [Theory]
    [InlineData(0.01f, 0.01f, 0.01f)]
    [InlineData(0.01f, 0.02f, 0.01f)]
    [InlineData(-0.01f, 0.01f, 0.01f)]
    [InlineData(-0.01f, -0.01f, -0.01f)]
    public void Whatever_has_a_scale_is_drawn_where_the_file_says(float x, float y, float z)
    {
        // Two skins on the same bone, one of them on two armatures; two objects that show the same mesh; a bone with a scale.
        var all = file.UseScene(0).CreateNode("m_all");
        var armature = all.CreateNode("armature");
        armature.LocalTransform = new AffineTransform(
            new Vector3(x, y, z), Quaternion.CreateFromAxisAngle(Vector3.UnitX, 1), Vector3.One);
        var body = Add(armature, "m_root", new Vector3(10, 20, 30), 1);
        var arm = Add(body, "arm", new Vector3(50, 0, 0), 1.5f);
        Dress(Add(armature, "coat", Vector3.Zero, 1), 0.01f, body, arm);
        var tail = Add(Add(all, "other", Vector3.UnitY, 0.5f), "tail", Vector3.UnitX, 1);
        Dress(Add(file.DefaultScene, "m_hat", Vector3.Zero, 1), 1, arm, tail);
        var sword = Add(arm, "sword", new Vector3(0, 10, 0), 2);
        // Both nodes refer to one mesh object, so the packer meets it under two different
        // transforms.
        Add(file.DefaultScene, "m_spare", Vector3.UnitX, 1).Mesh = sword.Mesh = Triangle(0.1f);
        // Halfway through this clip the body has turned by 90 degrees, the arm has the scale (1,
        // 2, 1), and the sword has the scale 2 and the place (0.5, 0, 0).
        var clip = file.CreateAnimation("wave");
        clip.CreateRotationChannel(body, Keys(Quaternion.Identity, new Quaternion(0, 0, 1, 0)));
        clip.CreateScaleChannel(arm, Keys(Vector3.One, new Vector3(1, 3, 1)));
        clip.CreateScaleChannel(sword, Keys(Vector3.One, new Vector3(3)));
        clip.CreateTranslationChannel(sword, Keys(default, Vector3.UnitX));

        var thing = (SceneObject)EngineObject.Copy(Load("model/thing"));
        Pose(thing, "wave");
        var drawn = thing.ComponentsBelow<Renderer>();
        Assert.Equal(4, drawn.Length);
        foreach (var renderer in drawn)
        {
            var wanted = InFile(file.LogicalNodes.Single(node => node.Name == renderer.Name));
            foreach (var (expected, actual) in wanted.Zip(Corners(renderer)))
                Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{renderer.Name}: {actual} in place of {expected}");
        }

        // x counts the other way in the game, and the corners with it.
        IEnumerable<Vector3> InFile(Node node)
        {
            var (moves, points) = (MovesOf(node), node.Mesh.Primitives[0].GetVertexAccessor("POSITION").AsVector3Array());
            // A mesh without a skin has a single matrix, so moves[0] and moves[^1] are the same
            // and the blend changes nothing; with a skin they belong to its two bones.
            return ((int[])[0, 2, 1]).Select(i => new Vector3(-1, 1, 1) * Vector3.Lerp(
                Vector3.Transform(points[i], moves[0]), Vector3.Transform(points[i], moves[^1]), SecondBone));
        }

        // Vectors are rows in System.Numerics, so the bind matrix on the left acts first; Corners
        // multiplies the other way round with the engine's matrices.
        Matrix[] MovesOf(Node node) => node.Skin is not { } skin ? [node.GetWorldMatrix(clip, 0.5f)]
            : [.. skin.Joints.Zip(skin.InverseBindMatrices, (bone, bind) => bind * bone.GetWorldMatrix(clip, 0.5f))];
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_was_moved_in_the_3D_program_stands_in_scenes_below_his_helmet_or_is_named(bool hasHelmet)
    {
        // The corners of the coat count from the scene, as some programs write them: the armature has moved them already.
        var armature = Add(file.UseScene(0), "m_armature", new Vector3(3, 0, 0), 2);
        var head = Add(armature, "m_root", Vector3.UnitY, 1);
        Dress(Add(armature, "coat", Vector3.Zero, 1), 1, head, head);
        if (hasHelmet)
            Add(head, "helmet", Vector3.Zero, 1).Mesh = Triangle(1);
        // The loaded object is not needed, only the file that gate.json names as its mesh.
        Load("model/guard");
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "effect")).FullName, "gate.json"),
            """{ "mesh": "@model/guard.glb" }""");
        var sources = new SourceReader(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder));
        var gate = Bundle.Open(new BundleBuilder("effect/gate", sources).Build(["effect/gate.json"]))!.Load<SceneObject>("gate")!;
        // The helmet hangs 1 above an armature at x = 3 with the scale 2, so it stands at (3, 2,
        // 0), which becomes (-3, 2, 0) with x mirrored. The coat then stays at the origin; without
        // a helmet it gets the place and scale of the armature once more.
        var places = gate.ComponentsBelow<MeshRenderer>(inactive: true).Select(static part =>
            (part.Transform.Position, part.Transform.LossyScale.X));

        // Without a helmet nobody sees it, and games may have put him right.
        Assert.Equal(hasHelmet ? [(Vector3.Zero, 1), (new Vector3(-3, 2, 0), 2)] : [(new Vector3(-3, 0, 0), 2f)], places);
        Assert.Equal(hasHelmet ? [] : ["model/guard.glb: its figures are moved, turned or scaled twice in scenes; "
            + "apply that to their armature in the 3D program"], sources.Warnings);
    }

    [Theory]
    [InlineData("thing")]
    [InlineData("chest")]
    public void The_main_mesh_bears_the_name_of_the_file_and_is_measured_with_the_whole_body(string name)
    {
        var armature = Add(file.UseScene(0), "m_armature", Vector3.Zero, 0.01f);
        var parts = armature.CreateNode("parts");
        string[] bonesOfParts = ["bone", "spine", "neck", "thing"];
        // One bone is called thing as well, so a search by name alone could take a bone for the
        // main mesh.
        var bones = Array.ConvertAll(bonesOfParts, bone => Add(parts, bone, Vector3.Zero, 1));
        string[] names = ["arm", "long_cape", "hat", name];
        for (var i = 0; i < names.Length; i++)
        {
            // At rest each bone has moved away from where its mesh was bound.
            Dress(parts.CreateNode(names[i]), 0.01f, bones[i], bones[i]);
            // The armature scales by 0.01, so bone i stands at (i, -3i, 0) in metres; the boxes of
            // the parts lie well apart, and a missing part shows in the sum.
            bones[i].LocalTransform = new AffineTransform(null, null, new Vector3(100 * i, -300 * i, 0));
        }

        var thing = (SceneObject)EngineObject.Copy(Load("model/thing"));
        var main = thing.FindComponentBelow<SkinnedMeshRenderer>()!;
        // The mesh named like the file wins; with chest no mesh has that name, and the first one
        // of the file is taken.
        Assert.Equal(name == "thing" ? name : "arm", main.Name);
        var all = thing.ComponentsBelow<Renderer>();
        Assert.Equal(names.Order(), all.Select(static part => part.Name).Order());
        foreach (var part in all)
        {
            // The box of the main mesh surrounds all parts but the long cape; any other part, the
            // cape included, is measured by itself.
            var measured = part == main ? all.Where(static other => other.Name != "long_cape") : [part];
            var (expected, actual) = (Bounds.Around([.. measured.SelectMany(Corners)]), part.Bounds);
            Assert.Equal(0, Vector3.Distance(expected.Min, actual.Min) + Vector3.Distance(expected.Max, actual.Max), 1e-4f);
        }
    }

    [Fact]
    public void Objects_keep_the_order_of_the_file_where_its_first_mesh_is_the_main_one_and_their_names()
    {
        var armature = Add(file.UseScene(0), "m_armature", Vector3.Zero, 1);
        var bone = Add(armature, "m_root", Vector3.Zero, 1);
        // Two meshes have the same name, and neither may be renamed, merged or moved.
        foreach (var name in (string[])["thing", "hat", "hat"])
            Dress(armature.CreateNode(name), 1, bone, bone);
        file.CreateAnimation("nod").CreateRotationChannel(bone, Keys(Quaternion.Identity, Quaternion.Identity));
        var parts = Load("model/thing").Transform.Find("m_armature")!;
        Assert.Equal(["m_root", "thing", "hat", "hat"],
            Enumerable.Range(0, parts.ChildCount).Select(i => parts.GetChild(i).Name));
    }

    [Fact]
    public void The_box_that_clicks_hit_moves_with_the_body_and_not_with_a_bone_that_guides_a_hand()
    {
        var armature = Add(file.UseScene(0), "m_armature", Vector3.Zero, 1);
        var guide = Add(armature, "guide", Vector3.UnitX, 1);
        var body = Add(armature, "m_root", Vector3.UnitY, 1);
        // As the first bone, guide has the weight 0.25 and arm has 0.75, while body is in the list
        // without any weight. The expected root is thus neither the first bone nor a weighted one,
        // but the parent of the arm.
        Dress(Add(armature, "coat", Vector3.Zero, 1), 1, guide, Add(body, "arm", Vector3.UnitX, 1), body);
        Assert.Equal("m_root", Load("model/thing").FindComponentBelow<SkinnedMeshRenderer>(inactive: true)!.RootBone!.Name);
    }

    [Fact]
    public void A_mesh_without_matrices_counts_from_its_bones()
    {
        var body = Add(file.UseScene(0), "m_root", Vector3.UnitY, 1);
        Dress(Add(file.DefaultScene, "m_coat", Vector3.Zero, 1), 1, body, body);
        // Without these matrices glTF takes the identity, so vertices count from the bone; it
        // stands at y = 1, hence the shift by UnitY.
        edit = static json => Regex.Replace(json, "\"inverseBindMatrices\":[0-9]+,", "");
        var coat = Load("model/thing").FindComponentBelow<SkinnedMeshRenderer>(inactive: true)!;
        Assert.Equal(coat.SharedMesh!.Vertices.Select(static point => point + Vector3.UnitY), Corners(coat));
    }

    [Fact]
    public void Parts_may_be_hidden_by_their_scale_but_not_the_whole_body()
    {
        var body = Add(file.UseScene(0), "m_root", Vector3.Zero, 1);
        var arm = Add(body, "arm", Vector3.Zero, 1);
        Dress(Add(file.DefaultScene, "m_coat", Vector3.Zero, 1), 1, body, arm);
        // Set after Dress, because a bone with the scale 0 has no inverse matrix to bind with.
        arm.LocalTransform = new AffineTransform(Vector3.Zero, null, null);
        Assert.NotNull(Load("model/guest"));
        body.LocalTransform = new AffineTransform(Vector3.Zero, null, null);
        var mistake = Assert.Throws<AggregateException>(() => Load("model/ghost")).InnerException!;
        Assert.StartsWith("model/ghost.glb: m_root has the scale 0 at rest", mistake.Message, StringComparison.Ordinal);
    }

    /// <summary>
    /// A body of one bone with an arm, on which a helmet and an empty object hang. The place that the file gives to a mesh on
    /// bones means nothing.
    /// </summary>
    SceneObject Character(Form form, string name)
    {
        // Replaces the shared file, so each call builds a model of its own and later helpers add
        // to the latest.
        file = ModelRoot.CreateModel();
        // This is the scale of the first bone in the world. Places are divided by the scales above
        // them, so the arm's 0.5 m become 50 at a unit of 0.01, and all forms describe the same
        // character.
        var unit = form.Above * form.Armature * form.Bone;
        var all = Add(file.UseScene(0), "m_all", Vector3.Zero, form.Above);
        var armature = Add(all, "m_armature", new Vector3(0, 0, 0.5f) / form.Above, form.Armature);
        var body = Add(armature, "m_root", new Vector3(0, 1, 0) / (form.Above * form.Armature), form.Bone);
        var arm = Add(body, "arm", new Vector3(0.5f, 0, 0) / unit, 1);
        Add(arm, "bind_hand_l", new Vector3(0.4f, 0.1f, 0) / unit, form.Hung / unit);
        var helmet = Add(arm, "helmet", new Vector3(0, 0.7f, 0) / unit, form.Hung / unit);
        helmet.Mesh = Triangle(form.Hung);
        Dress(Add(form.IsMeshBelow ? armature : all, "m_coat", Vector3.Zero, 1), form.Mesh, body, arm);
        // A packer that applied this transform would show the coat seven times too large and 5
        // units away on each axis.
        edit = static json =>
            json.Replace("\"name\":\"m_coat\"", """ "name":"m_coat","scale":[7,7,7],"translation":[5,5,5] """);

        file.CreateAnimation("stand").CreateRotationChannel(body, Keys(Quaternion.Identity, Quaternion.Identity));
        var wave = file.CreateAnimation("wave");
        // The keys contain the scales of the form, so that all forms move alike in metres: the
        // armature grows threefold and moves by 1 m.
        wave.CreateScaleChannel(armature, Keys(new Vector3(form.Armature), new Vector3(3 * form.Armature)));
        wave.CreateTranslationChannel(armature, Keys(default, Vector3.UnitX / form.Above));
        wave.CreateTranslationChannel(arm, Keys(default, Vector3.UnitY / unit));
        wave.CreateRotationChannel(arm, Keys(Quaternion.Identity, new Quaternion(0, 0, 1, 0)));
        wave.CreateScaleChannel(arm, Keys(Vector3.One, new Vector3(1, 3, 1)));
        return (SceneObject)EngineObject.Copy(Load(name));
    }

    /// <param name="unit">The metres that 1 means in it.</param>
    SharpGLTF.Schema2.Mesh Triangle(float unit)
    {
        var mesh = file.CreateMesh();
        Vector3[] corners = [new(0.2f, 0, 0.1f), new(0.3f, 1.7f, 0), new(-0.4f, 0.9f, 0.3f)];
        // Dividing makes up for the unit: 1.7 m are written as 170 where 1 means 0.01 m.
        AddPart(mesh, [.. corners.Select(corner => corner / unit)]);
        return mesh;
    }

    /// <summary>Shows a triangle between two bones.</summary>
    void Dress(Node node, float unit, params Node[] bones)
    {
        node.Mesh = Triangle(unit);
        var part = node.Mesh.Primitives[0];
        // The joint numbers are 0, 1, 0, 0, so only the first two bones pull, with the weights
        // 0.25 and 0.75; a third bone gets none.
        var (joints, weights) = (Vector4.UnitY, new Vector4(1 - SecondBone, SecondBone, 0, 0));
        part.SetVertexAccessor("JOINTS_0", Channel(DimensionType.VEC4, joints, joints, joints));
        part.SetVertexAccessor("WEIGHTS_0", Channel(DimensionType.VEC4, weights, weights, weights));
        node.Skin = file.CreateSkin();
        // The bind matrices come from where the bones stand now, so bones must be in place before
        // this call, and moving one later moves the mesh.
        node.Skin.BindJoints(Matrix.CreateScale(unit), bones);
    }

    static Node Add(IVisualNodeContainer parent, string name, Vector3 place, float scale)
    {
        var node = parent.CreateNode(name);
        node.LocalTransform = new AffineTransform(new Vector3(scale), Quaternion.Identity, place);
        return node;
    }

    /// <summary>
    /// Keys at 0 and 1 make a clip one second long, so its middle is 0.5 both in seconds and as a
    /// share of the clip.
    /// </summary>
    static Dictionary<float, T> Keys<T>(T first, T last) => new() { [0] = first, [1] = last };

    /// <summary>As in the middle of a clip.</summary>
    static void Pose(SceneObject character, string clip)
    {
        var animator = character.FindComponent<Animator>()!;
        animator.Play(clip, 0, 0.5f);
        // Advancing by zero applies the pose that Play has chosen without moving on in time.
        animator.Advance(0);
    }

    /// <summary>What players see and scripts measure.</summary>
    static List<(string Name, Vector3 Value)> FactsOf(SceneObject character, string clip)
    {
        Pose(character, clip);
        var facts = new List<(string, Vector3)>();
        foreach (var name in (string[])["m_root", "arm", "bind_hand_l", "helmet"])
        {
            var part = character.ComponentsBelow<Transform>().Single(part => part.Name == name);
            facts.AddRange([($"place of {name}", part.Position), ($"scale of {name}", part.LossyScale)]);
        }

        foreach (var renderer in character.ComponentsBelow<Renderer>())
        {
            facts.Add(($"middle of {renderer.Name}", renderer.Bounds.Centre));
            facts.Add(($"size of {renderer.Name}", renderer.Bounds.Size));
            if (renderer is SkinnedMeshRenderer skin)
                facts.AddRange([("middle at rest", skin.LocalBounds.Centre), ("size at rest", skin.LocalBounds.Size),
                    ("size of the mesh", skin.SharedMesh!.Bounds.Size)]);
            facts.AddRange(Corners(renderer).Select((corner, i) => ($"corner {i} of {renderer.Name}", corner)));
        }

        return facts;
    }

    static IEnumerable<Vector3> Corners(Renderer renderer)
    {
        if (renderer is not SkinnedMeshRenderer { SharedMesh: { } mesh } skin)
            return renderer.FindComponent<MeshFilter>()!.SharedMesh!.Vertices
                .Select(renderer.Transform.LocalToWorldMatrix.PointAffine);
        // The bind matrix on the right acts first and leads from the mesh into the bone; the
        // bone's matrix then leads into the world.
        var moves = skin.Bones.Zip(mesh.BindPoses, static (bone, bind) => bone.LocalToWorldMatrix * bind).ToArray();
        // Blending by the second weight alone is enough, as Dress gives two weights with the sum
        // 1: 0.25 of the first place and 0.75 of the second.
        return mesh.Vertices.Zip(mesh.BoneWeights, (point, bones) =>
            Vector3.Lerp(moves[bones.Bone0].PointAffine(point), moves[bones.Bone1].PointAffine(point), bones.Weights.Y));
    }
}
