/*
 * Compares the trigger events of six boxes with a plain model of who should touch whom. Random
 * changes move, switch, reparent and give or take bodies; after about every third change one
 * simulation step runs. The enter and exit events keep a list in each box's script, which must
 * then equal the list worked out afresh from the boxes' present state.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Random changes to a few boxes in a row: each script knows at any time what is inside.</summary>
public sealed class RandomTriggerTests : PhysicsWorld
{
    static readonly int Changes = Endurance.Choose(3000, 300_000);

    /// <summary>
    /// The fixed seed makes a failing run repeat with the same changes.
    /// </summary>
    readonly Random random = new(4);

    bool Coin => random.Next(2) == 0;

    [Fact]
    public void Who_enters_stays_until_it_leaves()
    {
        var boxes = Enumerable.Range(0, 6).Select(_ => Box(default, new Vector3(1.5f))).ToArray();
        foreach (var box in boxes)
            box.SceneObject.AddComponent<Counter>();
        for (var i = 0; i < Changes; i++)
        {
            Change(boxes);
            // Skipping two thirds of the steps lets several changes pile up before physics sees
            // them.
            if (random.Next(3) > 0)
                continue;
            Physics.Simulate(0.02f);
            foreach (var box in boxes)
            {
                var inside = box.FindComponent<Counter>()!.Inside;
                // A script that is switched off hears nothing, not even that everything has left.
                if (!box.SceneObject.Active)
                    inside.Clear();
                Assert.Equal(Expected(box.SceneObject, boxes), inside.Order());
            }
        }
    }

    /// <summary>
    /// A listener hears for its own collider and for colliders whose body sits on its object. The
    /// result is sorted and keeps duplicates: if two boxes of one body are in the same trigger, its
    /// id appears twice.
    /// </summary>
    static IEnumerable<int> Expected(SceneObject listener, BoxCollider[] boxes) =>
        from box in boxes
        where box.SceneObject == listener || box.Body.OrNull()?.SceneObject == listener
        from other in boxes
        where DoMeet(box, other)
        orderby other.InstanceId()
        select other.InstanceId();

    /// <summary>
    /// Two boxes without bodies compare equal as null and so do not meet; neither do two parts of
    /// one body. Places are whole metres and boxes 1.5 wide: at distance 1 they overlap, at 2 they
    /// do not, and 1.1 leaves room for rounding by parents.
    /// </summary>
    static bool DoMeet(BoxCollider one, BoxCollider other) =>
        one != other && one.Enabled && other.Enabled && one.SceneObject.Active && other.SceneObject.Active
        && (one.IsTrigger || other.IsTrigger) && one.Body.OrNull() != other.Body.OrNull()
        && Math.Abs(one.Transform.Position.X - other.Transform.Position.X) < 1.1f;

    void Change(BoxCollider[] boxes)
    {
        var (box, other) = (boxes[random.Next(boxes.Length)], boxes[random.Next(boxes.Length)]);
        switch (random.Next(7))
        {
            case 0 or 1:
                box.Transform.Position = new Vector3(random.Next(5), 0, 0);
                break;
            case 2:
                box.IsTrigger = Coin;
                break;
            case 3:
                box.Enabled = random.Next(4) > 0;
                break;
            case 4:
                box.SceneObject.SetActive(random.Next(4) > 0);
                break;
            // Hanging a box below its own descendant would close a loop, so such a draw changes
            // nothing.
            case 5 when !other.Transform.IsChildOf(box.Transform):
                box.Transform.SetParent(Coin ? other.Transform : null, true);
                break;
            case 6 when box.FindComponent<Rigidbody>() is { IsAlive: true } body:
                EngineObject.DestroyNow(body);
                break;
            case 6:
                // Kinematic, as gravity would otherwise pull the boxes out of their row.
                box.SceneObject.AddComponent<Rigidbody>().IsKinematic = true;
                break;
        }
    }

    /// <summary>Two parts of a body may be in one trigger, which its scripts hear twice.</summary>
    sealed class Counter : ScriptComponent
    {
        public List<int> Inside { get; } = [];

        /// <summary>
        /// Repeated ids are kept on purpose, so the list works as a count and each exit has to take
        /// away exactly one entry.
        /// </summary>
        protected internal override void OnTriggerEnter(Collider other) => Inside.Add(other.InstanceId());

        protected internal override void OnTriggerStay(Collider other) => Assert.Contains(other.InstanceId(), Inside);

        protected internal override void OnTriggerExit(Collider other) => Assert.True(Inside.Remove(other.InstanceId()));
    }
}
