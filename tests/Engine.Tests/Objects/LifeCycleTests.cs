/*
 * Checks when a script component gets its callbacks and how children depend on their parent.
 * Recorder writes the name of a callback into the static list Calls, which the tests compare with
 * the expected order after creating, switching, stepping and destroying objects.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class LifeCycleTests : EmptyWorld
{
    static readonly List<string> Calls = [];

    /// <summary>
    /// The test runner makes a new instance for each test, but the list is static and would keep
    /// the calls of the test before.
    /// </summary>
    public LifeCycleTests() => Calls.Clear();

    [Fact]
    public void Callbacks_come_in_their_order()
    {
        var target = new SceneObject("target", typeof(Recorder));
        var recorder = (Recorder)target.Parts[1];
        Assert.Equal(["created", "enabled"], Calls);

        Step();
        Step();
        Assert.Equal(["created", "enabled", "start", "frame", "late", "frame", "late"], Calls);

        // Destroy waits for the end of the frame, so "frame" and "late" still come before
        // "disabled" and "destroyed". "start" does not come a second time.
        Calls.Clear();
        target.SetActive(false);
        Step();
        target.SetActive(true);
        EngineObject.Destroy(target);
        Assert.True(target != null);
        Step();
        Assert.Equal(["disabled", "enabled", "frame", "late", "disabled", "destroyed"], Calls);
        // The variable still holds a reference; an ended object merely compares equal to null.
        Assert.True(target == null);
        Assert.True(recorder == null);
    }

    [Fact]
    public void A_component_switched_off_at_once_starts_when_it_is_switched_on()
    {
        var recorder = (Recorder)new SceneObject("target").AddComponent(typeof(Recorder));
        recorder.Enabled = false;
        Step();
        Assert.Equal(["created", "enabled", "disabled"], Calls);

        recorder.Enabled = true;
        Step();
        // The first three entries are from before the switch. The start was held back, not lost.
        Assert.Equal(["enabled", "start", "frame", "late"], Calls[3..]);
    }

    [Fact]
    public void Children_follow_their_parent_in_place_and_activity()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", typeof(Recorder));
        child.Transform.Position = new Vector3(0, 0, 1);
        child.Transform.Parent = parent.Transform;
        parent.Transform.Rotate(0, 90, 0);
        // A quarter turn about Y carries (0, 0, 1) to (1, 0, 0), apart from rounding.
        Assert.True(Vector3.Distance(Vector3.UnitX, child.Transform.Position) < 1e-6f);

        parent.SetActive(false);
        Assert.False(child.Active);
        // The child is below the parent, so this would close a ring.
        Assert.Throws<ArgumentException>(() => parent.Transform.Parent = child.Transform);
        EngineObject.DestroyNow(parent);
        Assert.True(child == null);
    }

    sealed class Recorder : ScriptComponent
    {
        protected internal override void OnCreated() => Calls.Add("created");
        protected internal override void OnEnabled() => Calls.Add("enabled");
        protected internal override void OnStart() => Calls.Add("start");
        protected internal override void OnFrame() => Calls.Add("frame");
        protected internal override void OnLate() => Calls.Add("late");
        protected internal override void OnDisabled() => Calls.Add("disabled");
        protected internal override void OnDestroyed() => Calls.Add("destroyed");
    }
}
