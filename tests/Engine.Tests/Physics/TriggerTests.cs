/*
 * Checks which trigger events reach the scripts on both sides when colliders meet, part, change
 * layer, or are switched off or destroyed. Each test builds a small scene, advances it with Step
 * and compares what a Listener has gathered in Seen, in order of arrival. A Listener can also
 * destroy an object from inside its enter callback.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class TriggerTests : PhysicsWorld
{
    [Fact]
    public void Both_sides_hear_who_comes_stays_and_goes()
    {
        var gate = Box(Vector3.Zero, new Vector3(2));
        gate.IsTrigger = true;
        var heard = gate.SceneObject.AddComponent<Listener>();
        var walker = Falling(new Vector3(5, 0, 0));
        walker.IsKinematic = true;
        var body = walker.GetCollider();
        var answered = walker.SceneObject.AddComponent<Listener>();

        // Neither a resting collider nor an ignored layer counts.
        Box(new Vector3(0.2f, 0, 0));
        GameClock.FixedStep = 0.1f;
        Step(2);
        Assert.Empty(heard.Seen);
        walker.Transform.Position = Vector3.Zero;
        Step(3);
        // Three steps give three events: the step of first contact reports enter alone, and each
        // later one a single stay.
        Assert.Equal([("enter", body), ("stay", body), ("stay", body)], heard.Seen);
        Assert.Equal([("enter", gate), ("stay", gate), ("stay", gate)], answered.Seen);
        heard.Seen.Clear();
        // The walker stays at the origin, so the layers alone end the contact, and two steps must
        // still bring just one exit.
        Physics.IgnoreLayerCollision(0, 9);
        walker.SceneObject.Layer = 9;
        Step(2);
        Assert.Equal([("exit", body)], heard.Seen);
    }

    [Fact]
    public void The_scripts_of_a_body_hear_that_a_collider_below_it_is_switched_off()
    {
        var gate = Box(Vector3.Zero);
        gate.IsTrigger = true;
        var body = new SceneObject("body", typeof(Rigidbody));
        var heard = body.AddComponent<Listener>();
        var part = Box(Vector3.Zero);
        part.Transform.Parent = body.Transform;
        Step(2);
        // The listener sits on the parent body, so the exit has to reach it from a collider that
        // is already disabled.
        part.Enabled = false;
        Step(2);
        Assert.Equal([("enter", gate), ("exit", gate)], heard.Seen.Where(static seen => seen.What != "stay"));
    }

    [Fact]
    public void A_body_falls_through_a_trigger_and_a_script_may_end_either_of_them()
    {
        var gate = Box(Vector3.Zero, new Vector3(3));
        gate.IsTrigger = true;
        var heard = gate.SceneObject.AddComponent<Listener>();
        var stone = Falling(new Vector3(0, 4, 0));
        Step(20);
        Assert.True(stone.Position.Y < -5);
        Assert.Equal(["enter", "exit"], heard.Seen.Select(seen => seen.What).Where(what => what != "stay"));

        // Ends was null during the fall, so that enter passed null to DestroyNow; this time the
        // newcomer is destroyed in the middle of a step.
        heard.Ends = Falling(Vector3.Zero).SceneObject;
        Step(3);
        // Nothing clears the property, so this holds only if == counts a destroyed object as null.
        Assert.True(heard.Ends == null);
    }

    internal sealed class Listener : ScriptComponent
    {
        public List<(string What, Collider Other)> Seen { get; } = [];

        public SceneObject? Ends { get; set; }

        protected internal override void OnTriggerEnter(Collider other)
        {
            Seen.Add(("enter", other));
            EngineObject.DestroyNow(Ends);
        }

        protected internal override void OnTriggerStay(Collider other) => Seen.Add(("stay", other));

        protected internal override void OnTriggerExit(Collider other) => Seen.Add(("exit", other));
    }
}
