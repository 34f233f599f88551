/*
 * Tests how scenes are swapped, how objects are looked up by name or tag, and how components are
 * found up and down a tree. Each test builds its objects in the world that the base class gives
 * it, calls Step where time has to pass, and then asks the static lookups or the objects
 * themselves. The nested scripts at the end exist for the component searches: one derives from the
 * other, so asking for the base must find both.
 */
namespace Kelmo.Engine.Tests;

public sealed class SceneTests : EmptyWorld
{
    [Fact]
    public void Loading_replaces_everything_that_is_not_kept()
    {
        var old = new SceneObject("old");
        var kept = new SceneObject("kept");
        var keptChild = new SceneObject("kept child");
        keptChild.Transform.Parent = kept.Transform;
        // Only the child is marked, yet its parent must outlive the load too: further down, the
        // parent's scene is no longer the active one.
        EngineObject.Keep(keptChild);
        Scenes.Provide("Town", () => new SceneObject("Town").Tag = "Ground");

        Assert.True(Application.CanLoadScene("Town"));
        Assert.True(Application.CanLoadScene(0));
        // The load waits for the next step, so the operation is not done before it.
        var loading = Scenes.LoadAsync("Town");
        Assert.False(loading.IsDone);
        Step();
        Assert.True(loading.IsDone);
        // The variable still holds its reference. The engine's own comparison makes a destroyed
        // object equal null, which Assert.Null would not see.
        Assert.True(old == null);
        Assert.True(keptChild != null);
        Assert.Equal("Town", SceneObject.FindByTag("Ground")!.Name);
        Assert.Equal(Scenes.Active, SceneObject.Find("Town")!.Scene);
        Assert.NotEqual(Scenes.Active, kept.Scene);

        Step();
        // The clock of the scene counts the one step since the load, not the step that did the
        // loading.
        Assert.Equal(0.1f, GameClock.SceneTime, 5);
        // An unknown name leaves the current scene standing and logs a single error instead of
        // throwing.
        Scenes.Load("Nowhere");
        Assert.True(SceneObject.Find("Town") != null);
        Assert.Equal(LogKind.Error, Assert.Single(Lines).Kind);
    }

    [Fact]
    public void Objects_are_found_by_name_and_tag_while_they_are_active()
    {
        var root = new SceneObject("root");
        var first = new SceneObject("same") { Tag = "tagged" };
        var second = new SceneObject("same") { Tag = "tagged" };
        first.Transform.Parent = root.Transform;
        Assert.Same(first, SceneObject.Find("same"));
        Assert.Equal([first, second], SceneObject.FindAllByTag("tagged"));

        // Switching off the root hides the first object as well, so the search goes on to the
        // second.
        root.SetActive(false);
        Assert.Same(second, SceneObject.Find("same"));
        Assert.Same(second, SceneObject.FindByTag("tagged"));

        EngineObject.DestroyNow(second);
        Assert.Null(SceneObject.Find("same"));
        Assert.Empty(SceneObject.FindAllByTag("tagged"));
        Assert.Null(SceneObject.FindFirstByTag("unknown"));
    }

    [Fact]
    public void Components_are_found_parent_before_children()
    {
        var top = new SceneObject("top", typeof(Special));
        var left = new SceneObject("left", typeof(Plain));
        var right = new SceneObject("right", typeof(Special));
        left.Transform.Parent = top.Transform;
        right.Transform.Parent = top.Transform;
        left.SetActive(false);

        Assert.Equal(["top", "right"], top.ComponentsBelow(typeof(Plain)).Select(found => found.Name));
        Assert.Equal(["top", "left", "right"], top.ComponentsBelow<Plain>(inactive: true).Select(found => found.Name));
        Assert.Equal(["right", "top"], right.ComponentsAbove(typeof(Plain)).Select(found => found.Name));
        // The object does hold such a component, but it is inactive itself, and without the flag
        // that ends the search.
        Assert.Null(left.FindComponentBelow<Plain>());
        Assert.Equal("top", left.FindComponentAbove<Special>()!.Name);
        // A name matches base classes too: this object holds only the derived script. The reverse
        // fails below.
        Assert.Equal("top", top.FindComponent("Plain")!.Name);
        Assert.NotNull(top.FindComponent("Transform"));
        Assert.Null(left.FindComponent("Special"));

        // The list starts with a foreign entry to show that it is emptied before it is filled.
        var into = new List<Component> { top.Transform };
        right.Components(typeof(Plain), into);
        Assert.Equal([right.FindComponent<Plain>()!], into);
    }

    class Plain : ScriptComponent;

    sealed class Special : Plain;
}
