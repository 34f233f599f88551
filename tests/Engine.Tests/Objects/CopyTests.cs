/*
 * Checks what EngineObject.Copy makes of scene objects, components and assets, and how stored
 * values find their fields. The constructor builds a root with a child and a Settings component,
 * and leaves a stranger outside the tree, so that tests can tell links within the copied tree from
 * links out of it. The tests fill the fields, copy, and then change one side to see that the other
 * keeps its values. ObjectComparer is checked along with it, as it has to tell a fresh copy from a
 * changed one.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class CopyTests : EmptyWorld
{
    readonly SceneObject root = new("root") { Layer = 5, Tag = "tagged" };
    readonly SceneObject child = new("child");
    readonly SceneObject stranger = new("stranger");
    readonly Settings settings;

    public CopyTests()
    {
        // The parent is set before the local position, which then puts the child 1 m beside the
        // root.
        child.Transform.Parent = root.Transform;
        child.Transform.LocalPosition = Vector3.UnitX;
        settings = root.AddComponent<Settings>();
    }

    [Fact]
    public void A_copy_has_the_stored_fields_and_leads_to_the_copied_objects()
    {
        settings.Speed = 3;
        settings.SetSecret(7);
        // This value is not to be copied: the copy is expected to have 0 here, while the secret 7
        // comes along.
        settings.RunTime = 9;
        settings.Enabled = false;
        settings.Target = child.Transform;
        // One link leads out of the tree and two stay within it. In the copy the first must still
        // lead to the stranger, the others to the copied root and child.
        settings.Others = [stranger, root, child];
        settings.Curve = AnimationCurve.Linear(0, 0, 1, 1);
        settings.Stages.Add(new Stage { Name = "one", Goal = child, Places = [Vector3.One] });
        settings.Links = [new Link { Weight = 2, End = root }];

        var copy = (SceneObject)EngineObject.Copy(root);
        var copied = copy.FindComponent<Settings>()!;
        var copiedChild = copy.Transform.GetChild(0);
        Assert.Equal(("root", 5, "tagged"), (copy.Name, copy.Layer, copy.Tag));
        Assert.Equal(Vector3.UnitX, copiedChild.LocalPosition);
        Assert.Equal((3f, 7, 0, false), (copied.Speed, copied.Secret, copied.RunTime, copied.Enabled));
        Assert.Same(copiedChild, copied.Target);
        Assert.Equal([stranger, copy, copiedChild.SceneObject], copied.Others);
        Assert.Same(copiedChild.SceneObject, copied.Stages[0].Goal);
        // Links are also followed inside lists and nested values, not just in the component's own
        // fields.
        Assert.Same(copy, copied.Links[0].End);
        Assert.Equal((2f, 0.5f), (copied.Links[0].Weight, copied.Curve.Evaluate(0.5f)));

        // From here on the copy is changed, and the original must keep its place, its two keys and
        // its stranger. Shared lists or curves would show up here.
        copied.Stages[0].Places[0] = Vector3.Zero;
        copied.Curve.AddKey(0.5f, 9);
        copied.Others[0] = copy;
        Assert.Equal(Vector3.One, settings.Stages[0].Places[0]);
        Assert.Equal((2, stranger), (settings.Curve.Length, settings.Others[0]));
    }

    [Fact]
    public void Whatever_was_changed_on_a_copy_is_noticed()
    {
        settings.Target = child.Transform;
        settings.Others = [stranger, root];
        settings.Curve = AnimationCurve.Linear(0, 0, 1, 1);
        settings.Stages.Add(new Stage { Name = "one", Goal = child, Places = [Vector3.One] });
        settings.Links = [new Link { Weight = 2, End = root }];
        // Two of the changes below look for this renderer in the copy, so it has to be there
        // before anything is copied.
        child.AddComponent<MeshRenderer>();
        // Each entry makes one change, on the objects, their components or deep within the fields
        // of Settings. The comparer is asked straight afterwards, without a frame in between,
        // which also goes for the destroyed child.
        Action<SceneObject>[] changes =
        [
            static copy => copy.Layer++,
            static copy => copy.Transform.GetChild(0).LocalScale *= 1.01f,
            static copy => copy.Transform.GetChild(0).SceneObject.SetActive(false),
            static copy => copy.Transform.GetChild(0).SceneObject.AddComponent<Settings>(),
            static copy => EngineObject.Destroy(copy.Transform.GetChild(0).SceneObject),
            static copy => new SceneObject("badge").Transform.SetParent(copy.Transform),
            static copy => copy.Transform.GetChild(0).HandOut(),
            static copy => copy.FindComponentBelow<MeshRenderer>()!.SharedMaterials = [null!],
            static copy =>
            {
                var block = new PropertyBlock();
                block.SetFloat("_Brightness", 2);
                copy.FindComponentBelow<MeshRenderer>()!.SetPropertyBlock(block);
            },
            static copy => copy.FindComponent<Settings>()!.SetSecret(8),
            static copy => copy.FindComponent<Settings>()!.Target = copy.Transform,
            static copy => copy.FindComponent<Settings>()!.Others[1] = copy.Transform.GetChild(0).SceneObject,
            static copy => copy.FindComponent<Settings>()!.Curve.AddKey(0.5f, 9),
            static copy => copy.FindComponent<Settings>()!.Stages[0].Places[0] = Vector3.Zero,
            static copy => copy.FindComponent<Settings>()!.Links[0].Weight = 3,
        ];
        Assert.All(changes, change =>
        {
            var copy = (SceneObject)EngineObject.Copy(root);
            // A field that is not stored may differ without making the copy count as changed.
            copy.FindComponent<Settings>()!.RunTime = 9;
            // Without this check a comparer that calls all copies changed would pass.
            Assert.True(ObjectComparer.IsAsNew(root, copy));
            change(copy);
            Assert.False(ObjectComparer.IsAsNew(root, copy));
        });
    }

    [Fact]
    public void Callbacks_of_a_copy_run_from_the_root_down_with_all_fields_filled()
    {
        var below = child.AddComponent<Settings>();
        settings.Speed = 1;
        below.Speed = 2;
        // The list is static and can hold entries from components made earlier, so it is emptied
        // right before the copy.
        Settings.Created.Clear();
        // Copying a component copies its whole object with the children and returns the matching
        // component of the copy.
        var copy = EngineObject.Copy(settings);
        Assert.IsType<Settings>(copy);
        // The speeds stand for root and child: the root comes first, and both values were in place
        // by the time of the callback.
        Assert.Equal([1, 2], Settings.Created);

        // A copy of an inactive object makes no such callbacks, so the count stays at 2.
        root.SetActive(false);
        EngineObject.Copy(root);
        Assert.Equal(2, Settings.Created.Count);
    }

    [Fact]
    public void A_copy_stands_in_its_place_under_the_parent_or_where_the_original_stands()
    {
        var parent = new SceneObject("parent").Transform;
        parent.Position = new Vector3(0, 5, 0);
        root.Transform.Position = new Vector3(1, 0, 0);
        // Without keepWorld the position counts from the new parent: (1, 0, 0) under (0, 5, 0)
        // gives (1, 5, 0).
        Assert.Equal(new Vector3(1, 5, 0), Place(EngineObject.Copy(root, parent)));
        Assert.Equal(new Vector3(1, 0, 0), Place(EngineObject.Copy(root, parent, keepWorld: true)));
        // The child stands 1 m beside a root at x 1, so its place in the world is x 2, which it
        // keeps without a parent.
        Assert.Equal(new Vector3(2, 0, 0), Place(EngineObject.Copy(child, null, keepWorld: true)));
        Assert.Equal(2, parent.ChildCount);

        static Vector3 Place(EngineObject copy) => ((SceneObject)copy).Transform.Position;
    }

    [Fact]
    public void A_copied_asset_is_alike_and_changes_alone()
    {
        var material = new Material((Shader)null!) { Name = "stone", RenderQueue = 3001 };
        var paler = (Material)EngineObject.Copy(material);
        // Changing the copy must leave the original at 3001; the name must have come along.
        paler.RenderQueue = 2;
        Assert.Equal(("stone", 3001), (paler.Name, material.RenderQueue));

        var picture = new Texture2D(2, 2) { Name = "grass", WrapMode = TextureWrapMode.Clamp };
        picture.SetPixel(1, 0, Colour.White);
        var darker = (Texture2D)EngineObject.Copy(picture);
        Assert.Equal(("grass", TextureWrapMode.Clamp, Colour.White), (darker.Name, darker.WrapMode, darker.GetPixel(1, 0)));
        darker.SetPixel(1, 0, Colour.Black);
        Assert.Equal(Colour.White, picture.GetPixel(1, 0));

        Assert.Equal("words", ((TextAsset)EngineObject.Copy(new TextAsset("words"))).Text);
        Assert.Equal(3, ((Mesh)EngineObject.Copy(new Mesh { Vertices = new Vector3[3] })).VertexCount);
        Assert.Equal(0.2f, ((PhysicsMaterial)EngineObject.Copy(new PhysicsMaterial { Friction = 0.2f })).Friction);

        var sound = AudioClip.Create("bell", 3, 2, 8000);
        var louder = (AudioClip)EngineObject.Copy(sound);
        // The offset 2 counts in steps of two values, one for each channel, so the 1 lands at
        // index 2 * 2 = 4 in the copy, while the original keeps 0 there.
        louder.SetData([1], 2);
        Assert.Equal((0, 1, "bell"), (sound.Store[4], louder.Store[4], louder.Name));

        var clip = Puppet.Clip(0, 5, 2, "left");
        clip.AddEvent(new AnimationEvent(1, "Hear"));
        var other = (AnimationClip)EngineObject.Copy(clip);
        // The original gets a new curve after the copying. Had the copy shared it, sampling below
        // would give 9 and not 2.5, halfway from 0 to 5.
        clip.SetCurve("left", typeof(Transform), "LocalPosition.Y", AnimationCurve.Constant(0, 1, 9));
        var puppet = Puppet.Add(Puppet.Controller());
        other.SampleOn(puppet.SceneObject, 1);
        Assert.Equal((2.5f, 2, "Hear"), (Puppet.Left(puppet), other.Length, Assert.Single(other.Events).Method));
    }

    [Fact]
    public void A_parent_that_refuses_a_copy_leaves_none_behind()
    {
        var deepest = new SceneObject("root").Transform;
        // Together with the first object this makes a chain of exactly MaxLevels, so one more
        // below the deepest is too many.
        for (var i = 1; i < Node.MaxLevels; i++)
        {
            var next = new SceneObject($"{i}").Transform;
            next.SetParent(deepest);
            deepest = next;
        }

        // Counted once the chain stands, so that a copy left over from the failed attempt is the
        // one thing that could change the number.
        var count = Runtime.Current.Objects.All<SceneObject>().Count;
        Assert.Throws<InvalidOperationException>(() => EngineObject.Copy(child, deepest));
        Assert.Equal(count, Runtime.Current.Objects.All<SceneObject>().Count);
    }

    [Fact]
    public void Stored_values_fill_fields_by_name_inherited_ones_included()
    {
        var names = new NameTable();
        var writer = new ValueWriter(names);
        // The values carry no mark of the field they are meant for, so the reads below must follow
        // in the same order as these writes.
        writer.Number(4);
        writer.Text("a note");
        writer.Bool(false);
        // Fields of a record do carry names. "title" ends up in Name, and "unknown" has to be
        // skipped together with its number, or Goal behind it would be misread.
        writer.List(1, () => writer.Record(3, () =>
        {
            writer.Field("title");
            writer.Text("first");
            writer.Field("unknown");
            writer.Number(1);
            writer.Field("Goal");
            writer.SceneObject(0);
        }));
        // The names are taken after the writing, when the table is filled. Index 0, as written for
        // Goal, leads to child in Objects.
        var scope = new ValueScope { Names = [.. names.Names], Objects = [child] };
        var reader = new ValueReader(writer.ToArray(), scope);

        // The component of the tests is found by its full name, while the engine's own Transform
        // is found by the short one below.
        var type = ComponentType.Find("Kelmo.Engine.Tests.Settings")!;
        type.Read(settings, type.FieldNumber("secret"), ref reader);
        type.Read(settings, type.FieldNumber("note"), ref reader);
        type.Read(settings, type.FieldNumber("Enabled"), ref reader);
        type.Read(settings, type.FieldNumber("Stages"), ref reader);
        Assert.Equal((4, "a note", false), (settings.Secret, settings.Note, settings.Enabled));
        Assert.Equal("first", settings.Stages[0].Name);
        Assert.Same(child, settings.Stages[0].Goal);
        // -1 means that there is no stored field of that name, in line with RunTime being left out
        // of copies.
        Assert.Equal(-1, type.FieldNumber("RunTime"));
        Assert.Same(typeof(Transform), ComponentType.Find("Transform")!.Type);
    }
}
