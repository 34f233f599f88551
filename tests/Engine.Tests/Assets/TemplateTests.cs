/*
 * Checks how a stored template becomes a scene object whose component fields are filled by name.
 * The constructor prepares a root with a Settings component and an inactive child. Each test adds
 * to this tree, and Load writes it into a bundle and reads it back. The tests cover references
 * within the template and to other bundles, values that do not fit, and trees that are too deep.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class TemplateTests : EmptyWorld
{
    const string Settings = "Kelmo.Engine.Tests.Settings";

    /// <summary>
    /// The layer is written as text and has to arrive as the number 5.
    /// </summary>
    readonly TemplateObject root = new("root") { Layer = "5", Tag = "tagged" };
    readonly TemplateObject child = new("child") { IsActive = false, IsStatic = true };
    readonly TemplateComponent settings = new(Settings);

    public TemplateTests()
    {
        root.Components.Add(settings);
        root.Children.Add(child);
    }

    [Fact]
    public void Fields_are_filled_by_name_with_references_inside_the_template_and_to_other_assets()
    {
        var place = new TemplateComponent("Transform");
        child.Components.Add(place);
        place.Set("LocalPosition", value => value.Numbers([1, 2, 3]));
        place.Set("LocalRotation", value => value.Numbers([0f, 90f, 0f]));
        // A whole number is stored although the field holds a float, so the reader has to convert
        // it to 3.
        settings.Set("Speed", value => value.Number(3L));
        settings.Set("secret", value => value.Number(7L));
        settings.Set("note", value => value.Text("hidden"));
        settings.Set("Target", value => value.SceneObject(1));
        // Three kinds of reference in one list: the root of this template, an asset of an open
        // bundle, and one of a bundle that is not open.
        settings.Set("Others", value => value.List(3, () =>
        {
            value.SceneObject(0);
            value.Asset(0);
            value.Asset(1);
        }));
        settings.Set("Stages", value => value.List(1, () => value.Record(3, () =>
        {
            value.Field("title");
            value.Text("one");
            value.Field("Places");
            value.List(1, () => value.Numbers([0.5f, 0, 0]));
            value.Field("Goal");
            value.SceneObject(1);
        })));

        var other = new BundleWriter("other");
        other.Add("stranger", AssetKind.Template, 9, new TemplateWriter(new TemplateObject("stranger")).ToArray());
        // Opened first and from an origin that is no longer current. The reference below must skip
        // it and find the stranger in the later, current opening.
        Bundle.Open(other.ToArray(), new ReplacedFiles());
        var open = Bundle.Open(other.ToArray())!;
        var template = Load(new AssetReference("other", 9), new AssetReference("closed", 9));

        // The template itself is inactive, as it only serves to be copied. The assertions below
        // therefore look at a copy.
        Assert.False(template.Active);
        Assert.Equal(("root", 5, "tagged"), (template.Name, template.Layer, template.Tag));
        var copy = (SceneObject)EngineObject.Copy(template);
        var filled = copy.FindComponent<Settings>()!;
        var copiedChild = copy.Transform.GetChild(0);
        Assert.Equal((3f, 7, "hidden"), (filled.Speed, filled.Secret, filled.Note));
        // References within the template must lead to the copy's own child, not to the child of
        // the template.
        Assert.Same(copiedChild, filled.Target);
        Assert.Equal(new Vector3(1, 2, 3), copiedChild.LocalPosition);
        Assert.Equal(90, copiedChild.LocalEulerAngles.Y, 3);
        Assert.Equal((false, true), (copiedChild.SceneObject.OwnActive, copiedChild.SceneObject.IsStatic));
        // The root reference follows the copy, the stranger stays the shared asset itself, and the
        // closed bundle leaves a null in its place, so the list keeps its length.
        Assert.Equal([copy, open.Load<SceneObject>("stranger")!, null!], filled.Others);
        Assert.Equal(("one", copiedChild.SceneObject), (filled.Stages[0].Name, filled.Stages[0].Goal));
        Assert.Equal(0.5f, filled.Stages[0].Places[0].X);
    }

    [Fact]
    public void What_does_not_fit_is_passed_over_and_the_rest_is_filled()
    {
        // A component of unknown type comes first, with a nested value. The reader has to step
        // over all of it exactly, or it would lose its place before it reaches Settings.
        root.Components.Insert(0, new TemplateComponent("Nobody.Knows.This"));
        root.Components[0].Set("Any", value => value.List(1, () => value.Text("thing")));
        settings.Set("NoSuchField", value => value.Record(1, () =>
        {
            value.Field("a");
            value.Numbers([1, 2]);
        }));
        settings.Set("Speed", value => value.Text("fast"));
        settings.Set("Target", value => value.Component(0));
        // Set after the values that do not fit. That 7 arrives shows that reading continued at the
        // right place after each of them.
        settings.Set("secret", value => value.Number(7L));
        var filled = Load().FindComponent<Settings>()!;
        // Fields whose value did not fit keep their defaults: text gives no speed, and a component
        // is no target for a scene object.
        Assert.Equal((0f, 7, null), (filled.Speed, filled.Secret, filled.Target));
    }

    [Fact]
    public void Objects_that_lie_deeper_than_any_may_are_refused()
    {
        var last = child;
        // Adds 1,498 objects, each inside the last. With the root and the child that makes 1,500
        // levels, and the whole template is refused, not just its deepest part.
        for (var level = 2; level < 1500; level++)
        {
            last.Children.Add(new TemplateObject("next"));
            last = last.Children[0];
        }

        Assert.Null(Load());
    }

    SceneObject Load(params AssetReference[] references)
    {
        // The position of a reference in this list is the number that value.Asset takes.
        var writer = new BundleWriter("template");
        writer.Add("root", AssetKind.Template, 1, new TemplateWriter(root).ToArray(), references);
        return Bundle.Open(writer.ToArray())!.Load<SceneObject>("root")!;
    }

    /// <summary>Who has opened them before an update still shows what they hold.</summary>
    sealed class ReplacedFiles : IAssetOrigin
    {
        public bool IsCurrent => false;
    }
}
