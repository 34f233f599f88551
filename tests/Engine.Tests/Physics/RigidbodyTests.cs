/*
 * Checks how rigid bodies move, rest, collide and wake, from plain free fall to thin coins on
 * meshes far from the origin. Tests either step whole frames, each a tenth of a second at the
 * default rate, with fixed steps running inside them, or call the simulation directly to control
 * each step. Scripts' orders go in before a step, and the body's own position or the shown
 * transform is read after it. These two can differ when a body is interpolated, and several tests
 * depend on the difference.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class RigidbodyTests : PhysicsWorld
{
    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.2f)]
    public void A_stack_of_boxes_falls_together_and_sleeps(float fixedStep)
    {
        // At 0.02 a frame holds five fixed steps; at 0.2 only every second frame holds one.
        GameClock.FixedStep = fixedStep;
        Box(new Vector3(0, -0.5f, 0), new Vector3(20, 1, 20));
        // The boxes start 0.3 apart and the lowest 0.2 above the floor, so each lands on one that
        // is moving or has just landed.
        var boxes = Enumerable.Range(0, 6).Select(i => Falling(new Vector3(0, 0.7f + i * 1.3f, 0))).ToArray();
        Step(60);
        for (var i = 0; i < boxes.Length; i++)
        {
            Near(new Vector3(0, 0.5f + i, 0), boxes[i].Transform.Position, 0.15f);
            Assert.True(boxes[i].IsSleeping(), $"box {i}");
        }

        // Without its lowest box the stack wakes and comes down by one.
        EngineObject.DestroyNow(boxes[0].SceneObject);
        Step(40);
        Near(new Vector3(0, 0.5f, 0), boxes[1].Transform.Position, 0.1f);
    }

    [Fact]
    public void Free_fall_follows_gravity_drag_and_frozen_axes()
    {
        var free = Falling(Vector3.Zero);
        var slow = Falling(new Vector3(5, 0, 0));
        slow.Drag = 2;
        var still = Falling(new Vector3(10, 0, 0));
        still.UseGravity = false;
        var held = Falling(new Vector3(15, 0, 0));
        held.Constraints = BodyConstraints.PositionY | BodyConstraints.Rotation;
        held.Velocity = new Vector3(1, 5, 0);
        held.AddTorque(0, 100, 0, ForceMode.Impulse);
        Step(10);
        // Ten frames are one second: the speed is 9.81 and the way half of that.
        Assert.Equal(-9.81f, free.Velocity.Y, 0.4f);
        Assert.Equal(-4.905f, free.Position.Y, 0.3f);
        // With a drag of 2 the speed tends to g / 2 and after one second has reached 1 - e^-2 of
        // it, about 4.24.
        Assert.Equal(-9.81f / 2 * (1 - MathF.Exp(-2)), slow.Velocity.Y, 0.3f);
        Near(new Vector3(10, 0, 0), still.Position);
        // The frozen axis swallows both gravity and the upward speed of 5, while x moves on by one
        // metre.
        Near(new Vector3(16, 0, 0), held.Position, 0.02f);
        Assert.Equal(Quaternion.Identity, held.Rotation);
        Assert.True(held.FreezeRotation);
    }

    [Fact]
    public void Forces_change_the_motion_as_mass_and_mode_say()
    {
        Physics.Gravity = default;
        // Each push gets a fresh body of 4 kg, destroyed afterwards so that the next one, made at
        // the same place, does not collide with it.
        float After(Action<Rigidbody> push)
        {
            var body = Falling(Vector3.Zero);
            (body.Mass, body.AngularDrag) = (4, 0);
            push(body);
            Step();
            var speed = body.Velocity.X;
            EngineObject.DestroyNow(body.SceneObject);
            return speed;
        }

        // A force of the mode works for one fixed step of 0.02 s.
        Assert.Equal(8f / 4 * 0.02f, After(body => body.AddForce(8, 0, 0)), 1e-4f);
        Assert.Equal(8 * 0.02f, After(body => body.AddForce(8, 0, 0, ForceMode.Acceleration)), 1e-4f);
        Assert.Equal(2, After(body => body.AddForce(8, 0, 0, ForceMode.Impulse)), 1e-4f);
        Assert.Equal(8, After(body => body.AddForce(8, 0, 0, ForceMode.VelocityChange)), 1e-4f);
        // The blast is 1.5 from the centre but 1 from the nearest face. At half of the radius of
        // 2, half of 16 is left, and 8 / 4 kg gives a speed of 2.
        Assert.Equal(
            2, After(body => body.AddExplosionForce(16, new Vector3(-1.5f, 0, 0), 2, 0, ForceMode.Impulse)), 1e-3f);

        // A blow beside the middle also turns: the inertia of a cube of 4 kg is 4/6.
        var spun = Falling(new Vector3(9, 0, 0));
        spun.Mass = 4;
        Near(new Vector3(4 / 6f), spun.InertiaTensor);
        // An impulse of 2 at half a metre from the middle is an angular impulse of 1 about -y;
        // divided by 4/6 it gives 1.5.
        spun.AddForceAt(new Vector3(0, 0, 2), new Vector3(9.5f, 0, 0), ForceMode.Impulse);
        Near(new Vector3(0, -1.5f, 0), spun.AngularVelocity, 0.01f);
        // The middle moves at 2 / 4 = 0.5, and the spin adds 1.5 * 0.5 = 0.75 at this point.
        Near(new Vector3(0, 0, 0.5f + 0.75f), spun.VelocityAtPoint(new Vector3(9.5f, 0, 0)), 0.01f);
    }

    [Fact]
    public void Colliders_below_a_body_move_with_it_and_shape_its_mass()
    {
        var body = Falling(new Vector3(0, 5, 0));
        var child = Box(new Vector3(3, 5, 0));
        child.Transform.SetParent(body.Transform);
        // Two equal boxes 3 metres apart balance halfway, at 1.5 from the body's origin.
        Near(new Vector3(1.5f, 0, 0), body.CentreOfMass);
        Near(new Vector3(1.5f, 5, 0), body.WorldCentreOfMass);
        Assert.Same(body, child.Body);
        // The density counts both boxes: 10 for each of 2 cubic metres gives 20.
        body.SetDensity(10);
        Assert.Equal(20, body.Mass, 0.001f);

        // One block under the heavy middle holds both boxes.
        Box(new Vector3(1.5f, 2, 0), new Vector3(8, 1, 1));
        Step(30);
        Near(new Vector3(0, 3, 0), body.Transform.Position, 0.05f);
        Near(new Vector3(3, 3, 0), child.Transform.Position, 0.05f);
        // Moving the centre of mass by hand must leave the body itself where it is; position means
        // the object's origin, not its balance point.
        body.CentreOfMass = Vector3.Zero;
        Near(Vector3.Zero, body.CentreOfMass);
        Near(new Vector3(0, 3, 0), body.Position, 0.05f);
        // Only the component goes. The child's collider stays in the world without a body and can
        // still be hit.
        EngineObject.DestroyNow(body);
        Assert.Null(child.Body);
        Assert.True(Physics.RayCast(new Vector3(3, 10, 0), -Vector3.UnitY, out var hit));
        Assert.Same(child, hit.Collider);
    }

    [Fact]
    public void Bodies_rest_and_slide_on_a_field_of_triangles_without_catching()
    {
        var field = Field(40, static (_, _) => 0);
        field.Material = new PhysicsMaterial { Friction = 0 };
        var dropped = Falling(new Vector3(0.3f, 30, 0.2f));
        // It starts a hundredth above the field and crosses many inner triangle edges, each of
        // which could catch its corner.
        var slider = Falling(new Vector3(-15, 0.51f, 3.3f));
        slider.GetCollider().Material = new PhysicsMaterial { Friction = 0 };
        slider.Velocity = new Vector3(8, 0, 1);
        // In three seconds it covers 24 metres, from -15 to 9, and is still on the field when its
        // speed is compared.
        Step(30);
        Near(new Vector3(8, 0, 1), slider.Velocity, 0.1f);
        Assert.Equal(0.5f, slider.Position.Y, 0.05f);
        Step(40);
        Near(new Vector3(0.3f, 0.5f, 0.2f), dropped.Position, 0.1f);
        Assert.True(dropped.IsSleeping());
    }

    /// <summary>Into a bowl, of which one half is hilly and the other full of narrow gorges.</summary>
    [Theory]
    [InlineData(0.02f, CollisionMode.Discrete)]
    [InlineData(0.02f, CollisionMode.Continuous)]
    [InlineData(0.2f, CollisionMode.Discrete)]
    [InlineData(0.2f, CollisionMode.Continuous)]
    public void Thin_things_dropped_on_a_mesh_stay_on_it(float fixedStep, CollisionMode mode)
    {
        GameClock.FixedStep = fixedStep;
        // For positive z the height jumps between 0 and 3 with each metre of x, which makes the
        // gorges; the other half has waves of height 1. The surface does not go below -1, so
        // anything lower than -1.1 has fallen through.
        Field(60, static (x, z) =>
            0.03f * (x * x + z * z) + (z > 0 ? 3 * MathF.Abs(MathF.Round(x) % 2) : MathF.Sin(x) * MathF.Cos(z)));
        Vector3[] sizes =
            [new(0.2f, 0.04f, 0.3f), new(0.1f, 0.03f, 1), new(0.1f, 0.2f, 0.1f), new(0.03f, 0.004f, 0.03f)];
        var things = Enumerable.Range(0, 80).Select(i =>
        {
            // Nine to a row and two metres apart, each starts 0.4 higher than the last, so they
            // land one after another.
            var thing = Falling(new Vector3(i % 9 * 2 - 8, 10 + i * 0.4f, i / 9 * 2 - 8), sizes[i % 4]);
            thing.Transform.EulerAngles = new Vector3(i * 30, 0, i * 50);
            thing.CollisionMode = mode;
            return thing;
        }).ToArray();
        Step(80);
        Assert.All(things, static thing => Assert.True(thing.Position.Y > -1.1f, $"{thing.Position}"));
    }

    [Fact]
    public void Dropped_coins_come_to_rest()
    {
        // In one step of 0.2 s gravity alone adds almost 2 m/s, or 0.39 metres of way: about a
        // hundred times the thickness of a coin.
        GameClock.FixedStep = 0.2f;
        Field(30, static (_, _) => 0);
        var coins = Enumerable.Range(0, 20).Select(i =>
        {
            var coin = Falling(new Vector3(i - 9.8f, 1 + i * 0.2f, 0.3f), new Vector3(0.03f, 0.004f, 0.03f));
            coin.Transform.EulerAngles = new Vector3(i * 30, 0, i * 50);
            return coin;
        }).ToArray();
        Step(80);
        Assert.All(coins, static coin => Assert.True(coin.IsSleeping(), $"{coin.Position} {coin.Velocity}"));
    }

    [Fact]
    public void Kinematic_bodies_go_where_they_are_told_and_push_what_is_there()
    {
        Box(new Vector3(0, -0.5f, 0), new Vector3(30, 1, 30));
        var (pusher, pushed) = (Falling(new Vector3(-2, 0.5f, 0)), Falling(new Vector3(0, 0.5f, 0)));
        pusher.IsKinematic = true;
        var target = pusher.Position;
        for (var i = 0; i < 20; i++)
        {
            target.X += 0.1f;
            pusher.MovePosition(target);
            Step();
            // One frame is enough to bring the body exactly to its target, and the transform with
            // it.
            Near(target, pusher.Transform.Position);
        }

        // The pusher ends at 0 with its face at 0.5, so the centre of the other box has to be near
        // 1 or beyond.
        Assert.True(pushed.Position.X > 0.95f, $"{pushed.Position}");
        // A kinematic body that is put in the air stays there, since gravity does not pull it.
        pusher.Transform.Position = new Vector3(0, 20, 0);
        Step(5);
        Near(new Vector3(0, 20, 0), pusher.Position);
        Assert.True(pusher.SweepTest(-Vector3.UnitY, out var hit));
        Assert.Equal(19.5f, hit.Distance, 0.01f);
        // The sweep meets the floor, and the pushed box too if that still lies below. When it has
        // slid aside, one is added so that both cases come to 2.
        Assert.Equal(2, pusher.SweepTestAll(new Vector3(0, -1, 0)).Length + (Math.Abs(pushed.Position.X) < 1 ? 0 : 1));
    }

    [Theory]
    [InlineData(BodyInterpolation.None)]
    [InlineData(BodyInterpolation.Interpolate)]
    public void A_lift_that_is_put_somewhere_stays_there_whatever_it_was_told_before(BodyInterpolation interpolation)
    {
        // The last value is half a turn about y.
        var (start, away, turned) = (new Vector3(3, -5, 2000), new Vector3(3, -1, 2000), new Quaternion(0, 1, 0, 0));
        var (tower, lift) = (new SceneObject("tower").Transform, Field(2, static (_, _) => 0).SceneObject.AddComponent<Rigidbody>());
        (lift.Transform.Position, lift.IsKinematic, lift.Interpolation) = (start, true, interpolation);
        lift.Transform.SetParent(tower);
        (string What, Action Happens, Vector3 Place, Quaternion Turn)[] events =
        [
            ("sent", static () => { }, away, turned),
            ("put back", () => lift.Transform.Position = start, start, turned),
            ("put elsewhere", () => lift.Transform.LocalPosition = Vector3.One, Vector3.One, turned),
            ("put back and sent again", () =>
            {
                // The order counts here: placing cancels the earlier move, and the move given
                // after it holds.
                lift.Transform.Position = start;
                lift.MovePosition(away);
            }, away, turned),
            ("turned back", () => lift.Transform.Rotation = Quaternion.Identity, away, Quaternion.Identity),
            ("put and turned back to where it is still shown", () =>
            {
                // The move to the far place has not been simulated yet, so this is still the
                // unturned rotation. The step then carries the body away, while an interpolated
                // one is shown at the start. Writing the values that are already shown must still
                // count as placing it, and the ray has to find it there at once.
                var turn = lift.Transform.Rotation;
                Physics.Simulate(0.1f);
                Runtime.Current.Physics.ShowBodies(0);
                lift.Transform.SetPositionAndRotation(start, turn);
                Assert.True(Physics.RayCast(start + Vector3.UnitY, -Vector3.UnitY, 2));
            }, start, Quaternion.Identity),
            ("its tower moves", () => tower.Position += Vector3.UnitX, away, turned),
            ("it leaves its tower", () => lift.Transform.SetParent(null), away, turned),
        ];
        // The last word wins, for place and turn separately: placing the lift drops the pending
        // move but not the pending turn, and turning it does the reverse. Moves name world places,
        // so a tower that moves or is left does not shift the target.
        foreach (var (what, happens, place, turn) in events)
        {
            // When it is sent away it stands at the start already, or is still shown on its way there.
            lift.MovePosition(start);
            Physics.Simulate(0.1f);
            lift.MovePosition(away);
            lift.MoveRotation(turned);
            Runtime.Current.Physics.ShowBodies(0.5f);
            happens();
            Step(2);
            Assert.True(Vector3.Distance(place, lift.Transform.Position) < 1e-3f, $"{what}: {lift.Transform.Position}");
            // A quaternion and its negative are the same turn, hence the absolute value.
            Assert.True(Math.Abs(Quaternion.Dot(turn, lift.Transform.Rotation)) > 0.999f, what);
        }
    }

    [Fact]
    public void An_object_that_comes_back_stays_where_it_is_put()
    {
        Physics.Gravity = default;
        var body = Falling(Vector3.Zero);
        body.AddForce(1000, 0, 0);
        body.AddTorque(1000, 0, 0);
        body.MovePosition(new Vector3(0, 5, 0));
        body.MoveRotation(new Quaternion(1, 0, 0, 0));
        // Switching off has to drop the forces and moves still waiting. A force of 1000 on 1 kg
        // would otherwise give 20 m/s in a single step of 0.02 s.
        body.SceneObject.SetActive(false);
        Step();
        body.Transform.Position = new Vector3(10, 0, 0);
        body.SceneObject.SetActive(true);
        Step();
        // Compared exactly, since not even a small rest of the old orders may show.
        Assert.Equal((new Vector3(10, 0, 0), Quaternion.Identity), (body.Position, body.Rotation));
    }

    [Fact]
    public void Ignored_layers_and_pairs_pass_through_each_other()
    {
        var floor = Box(new Vector3(0, -0.5f, 0), new Vector3(20, 1, 20));
        var (first, second) = (Falling(new Vector3(-3, 0.5f, 0)), Falling(new Vector3(3, 0.5f, 0)));
        second.SceneObject.Layer = 7;
        Step(25);
        // Both must sleep first, because the point is that a changed rule wakes what lies there.
        Assert.True(first.IsSleeping() && second.IsSleeping());
        Physics.IgnoreLayerCollision(7, 0);
        Step(5);
        Assert.Equal(0.5f, first.Position.Y, 0.05f);
        Assert.True(second.Position.Y < 0);
        // Asked in the other order than it was set: the rule holds both ways.
        Assert.True(Physics.IsLayerCollisionIgnored(0, 7));
        // This drops a single pair; the layers of the two still collide.
        Physics.IgnoreCollision(floor, first.GetCollider());
        Step(5);
        Assert.True(first.Position.Y < 0);
    }

    /// <summary>Each pair of a floor and a crate that sleeps on it, as parts of larger bodies or alone.</summary>
    [Fact]
    public void What_lies_on_a_floor_falls_when_one_of_the_two_gets_a_layer_that_ignores_the_other()
    {
        // Crates and floors begin on layer 0 and collide. Giving either one layer 20 later is what
        // parts them.
        Physics.IgnoreLayerCollision(20, 0);
        var pairs = new List<(string What, SceneObject Changed, Rigidbody Crate)>();
        foreach (var isMesh in (bool[])[false, true])
        {
            foreach (var isCarried in (bool[])[false, true])
            {
                foreach (var changesFloor in (bool[])[false, true])
                {
                    // Ten metres between the eight pairs keep a falling crate from touching
                    // another floor.
                    var place = new Vector3(pairs.Count * 10, -20, 1000);
                    Collider floor = isMesh ? Field(4, static (_, _) => 0) : Box(default, new Vector3(4, 0, 4));
                    floor.Transform.Position = place;
                    if (isCarried)
                        Below(floor).AddComponent<Rigidbody>().IsKinematic = true;
                    var crate = Box(place + new Vector3(0, 0.5f, 0));
                    var body = Below(crate).AddComponent<Rigidbody>();
                    var changed = changesFloor ? floor : crate;
                    pairs.Add(($"mesh {isMesh}, carried {isCarried}, {changed}", changed.SceneObject, body));
                }
            }
        }

        Step(30);
        Assert.All(pairs, static pair => Assert.True(pair.Crate.IsSleeping(), pair.What));
        foreach (var (what, changed, crate) in pairs)
        {
            changed.Layer = 20;
            Step(5);
            // The crate rests at -19.5, and half a second of free fall is about 1.2 metres.
            Assert.True(crate.Position.Y < -20.5f, $"{what}: {crate.Position}");
        }

        static SceneObject Below(Collider collider)
        {
            var parent = new SceneObject("body");
            // The parent takes the collider's place before adopting it, so the offset is zero and
            // the body's position is also that of the collider.
            parent.Transform.Position = collider.Transform.Position;
            collider.Transform.SetParent(parent.Transform);
            return parent;
        }
    }

    [Fact]
    public void A_sleeping_body_wakes_when_it_gets_a_speed_or_loses_its_hold()
    {
        Box(new Vector3(0, -0.5f, 0), new Vector3(20, 1, 20));
        var (pushed, ghost) = (Falling(new Vector3(-3, 0.5f, 0)), Falling(new Vector3(3, 0.5f, 0)));
        Step(25);
        Assert.True(pushed.IsSleeping() && ghost.IsSleeping());
        pushed.Velocity = Vector3.UnitX;
        // The body is awake as soon as the speed is set, before any step runs.
        Assert.False(pushed.IsSleeping());
        ghost.DetectCollisions = false;
        Step(5);
        Assert.True(pushed.Position.X > -2.9f);
        Assert.True(ghost.Position.Y < 0);

        Step(30);
        Assert.True(pushed.IsSleeping());
        // New gravity has to wake bodies already asleep. Upwards at 1 m/s² it lifts the box by
        // about half a metre in one second.
        Physics.Gravity = Vector3.UnitY;
        Step(10);
        Assert.True(pushed.Position.Y > 0.8f);
    }

    /// <summary>Lifts as clips and tweens move them, each slower than the one before.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_lies_on_a_floor_that_moves_never_hangs_in_the_air(bool isMesh)
    {
        GameClock.CaptureFrameRate = 20;
        var lifts = Enumerable.Range(0, 20).Select(i =>
        {
            // The box has no height, so the floor's position is its upper side, as with the mesh.
            Collider floor = isMesh ? Field(4, static (_, _) => 0) : Box(default, new Vector3(4, 0, 4));
            return (Floor: floor.Transform, Crate: Falling(new Vector3(i * 10, 0.5f, 0)), Seconds: 4 + i);
        }).ToArray();
        for (var frame = 0; frame < 600; frame++)
        {
            // The floors have no bodies and are moved through their transforms. Each goes 2 metres
            // down and back in its own time, 4 to 23 seconds, and follows the crate's x so that
            // the crate cannot slide off.
            foreach (var (floor, crate, seconds) in lifts)
                floor.Position = new Vector3(crate.Position.X, MathF.Cos(frame * MathF.Tau / 20 / seconds) - 1, 0);
            Step();
            // Half a crate is 0.5, so a crate left hanging as its floor sinks, or one pressed into
            // it, leaves the range.
            Assert.All(lifts, static lift => Assert.Equal(0.5f, lift.Crate.Position.Y - lift.Floor.Position.Y, 0.25f));
        }
    }

    [Theory]
    [InlineData(0.02f, BodyInterpolation.None)]
    [InlineData(0.2f, BodyInterpolation.None)]
    [InlineData(0.02f, BodyInterpolation.Interpolate)]
    [InlineData(0.2f, BodyInterpolation.Interpolate)]
    public void Crates_and_books_ride_on_a_lift_that_is_a_mesh(float step, BodyInterpolation interpolation)
    {
        var lift = Field(12, static (_, _) => 0).SceneObject.AddComponent<Rigidbody>();
        (lift.IsKinematic, lift.Interpolation) = (true, interpolation);
        var load = Enumerable.Range(0, 8)
            .Select(i => Falling(new Vector3(i - 3.7f, 0.5f, 0.3f), new Vector3(0.8f, i % 2 == 0 ? 0.8f : 0.04f, 0.8f)))
            .ToArray();
        for (var time = 0f; time < 12; time += step)
        {
            // Speed and acceleration of this wave peak at 5, less than gravity's 9.81, so the
            // floor never drops away faster than the load can follow.
            lift.MovePosition(new Vector3(0, 5 * MathF.Sin(time), 0));
            Physics.Simulate(step);
            // Showing the lift partway between steps changes its transform, which must not disturb
            // the next move.
            Runtime.Current.Physics.ShowBodies(0.3f);
            Assert.All(load, thing => Assert.InRange(thing.Position.Y - lift.Position.Y, 0, 2));
            // The lift itself reaches 5 m/s; a load thrown off by the contact would go beyond 9.
            Assert.All(load, static thing => Assert.InRange(thing.Velocity.Length(), 0, 9));
        }
    }

    /// <summary>As loot where a monster died: on a hillside, far out in a large world, and on a lift.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(5000, 0)]
    [InlineData(0, 2)]
    public void What_a_script_puts_exactly_onto_a_slope_stays_there(float far, float rise)
    {
        var ground = Field(40, static (x, z) => 0.2f * x + 0.1f * z + MathF.Sin(x / 3));
        ground.Transform.Position = new Vector3(far, 0, -far);
        var lift = ground.SceneObject.AddComponent<Rigidbody>();
        lift.IsKinematic = true;
        Vector3[] sizes = [new(0.6f), new(0.1f, 0.2f, 0.1f), new(0.2f, 0.04f, 0.3f), new(0.03f, 0.004f, 0.03f)];
        var things = Enumerable.Range(0, 80).Select(i =>
        {
            // Rows of nine with 3.3 metres between them keep the things apart and within the
            // field, which reaches 20 metres each way.
            var above = new Vector3(far + i % 9 * 3.3f - 13, 50, -far + i / 9 * 3.3f - 13);
            Assert.True(Physics.RayCast(above, -Vector3.UnitY, out var hit));
            // The hit point becomes the centre, so about half of each box starts inside the ground
            // and has to come out upwards, not fall through.
            return Falling(hit.Point, sizes[i % 4]);
        }).ToArray();
        for (var i = 1; i <= 100; i++)
        {
            // With a rise of 2 the ground climbs 4 centimetres a step, 4 metres in all.
            lift.MovePosition(new Vector3(far, i * 0.02f * rise, -far));
            Physics.Simulate(0.02f);
        }

        Assert.All(things, thing =>
        {
            var above = thing.Position + new Vector3(0, 50, 0);
            // Only the ground is asked, so other things above it cannot be taken for the surface.
            Assert.True(ground.RayCast(new Ray(above, -Vector3.UnitY), out var hit, 100));
            Assert.InRange(thing.Position.Y - hit.Point.Y, -0.01f, 1);
        });
    }

    /// <summary>As in a game that one plays by tilting a room, here far out in a large world.</summary>
    [Fact]
    public void Coins_stay_in_a_room_in_which_gravity_turns()
    {
        var middle = new Vector3(3000, 20, 3000);
        Vector3[] sides = [default, new(90, 0, 0), new(180, 0, 0), new(270, 0, 0), new(0, 0, 90), new(0, 0, 270)];
        foreach (var side in sides)
        {
            // Each field lies 2 metres below its own origin, so turning it about the middle makes
            // one of six walls facing inwards. Six metres wide around a room of four, the walls
            // overlap at the edges.
            var wall = Field(6, static (_, _) => -2).Transform;
            (wall.Position, wall.EulerAngles) = (middle, side);
        }

        var coins = Enumerable.Range(0, 40).Select(i => Falling(
            middle + new Vector3(i % 7 - 3, i / 7 - 3, i % 3 - 1) * 0.5f, new Vector3(0.03f, 0.004f, 0.03f))).ToArray();
        // Two full turns of 50 steps each. Gravity starts downwards and after a quarter turn
        // points along +x.
        for (var angle = 0f; angle < 2 * MathF.Tau; angle += MathF.Tau / 50)
        {
            Physics.Gravity = new Vector3(MathF.Sin(angle), -MathF.Cos(angle), 0) * 9.81f;
            Physics.Simulate(0.2f);
        }

        var room = new Bounds(middle, new Vector3(4.1f));
        Assert.All(coins, coin => Assert.True(room.Contains(coin.Position), $"{coin.Position}"));
    }

    /// <summary>One after the other, so that one goes just as what lies on it falls asleep.</summary>
    [Fact]
    public void What_lies_on_a_platform_falls_whenever_that_crumbles()
    {
        const float step = 0.04f;
        var (floors, boxes) = (new List<Collider>(), new List<Rigidbody>());
        for (var i = 0; i < 80; i++)
        {
            floors.Add(Box(new Vector3(i * 3, -0.5f, 0)));
            boxes.Add(Falling(new Vector3(i * 3, 0.5f, 0)));
        }

        // Each floor lasts one step longer than the one before, from 0.04 to 3.2 seconds, so that
        // some go at the very moment the box on them falls asleep.
        foreach (var floor in floors)
        {
            Physics.Simulate(step);
            EngineObject.DestroyNow(floor.SceneObject);
        }

        // Two more seconds give the last box time to fall well below -1.
        for (var i = 0; i < 50; i++)
            Physics.Simulate(step);
        Assert.All(boxes, static box => Assert.True(box.Position.Y < -1, $"{box.Position}"));
    }

    [Fact]
    public void Of_two_bodies_one_above_the_other_only_a_kinematic_one_is_taken_along()
    {
        var (carried, free, above) = (Falling(new Vector3(5, 0, 0)), Falling(new Vector3(9, 0, 0)), Falling(default));
        carried.IsKinematic = true;
        free.UseGravity = false;
        // Both bodies hang below the falling one, but the free one is moved by physics alone and
        // must not inherit the fall through its parent.
        carried.Transform.SetParent(above.Transform);
        free.Transform.SetParent(above.Transform);
        Step(10);
        Assert.True(above.Position.Y < -4);
        Near(new Vector3(5, above.Position.Y, 0), carried.Position, 0.01f);
        Near(carried.Position, carried.Transform.Position);
        Near(new Vector3(9, 0, 0), free.Position);
        Near(new Vector3(9, 0, 0), free.Transform.Position);
    }

    [Fact]
    public void An_interpolated_body_is_shown_between_the_fixed_steps()
    {
        GameClock.FixedStep = 0.2f;
        Physics.Gravity = default;
        var body = Falling(Vector3.Zero);
        body.Interpolation = BodyInterpolation.Interpolate;
        body.Velocity = Vector3.UnitX;
        Step(5);
        // After 0.5 seconds two fixed steps of 0.2 have run, so the body is at 0.4. The transform
        // is shown one step behind, halfway between 0.2 and 0.4.
        Assert.Equal(0.4f, body.Position.X, 0.001f);
        Assert.Equal(0.3f, body.Transform.Position.X, 0.001f);
        Step();
        Assert.Equal(0.4f, body.Transform.Position.X, 0.001f);
        // Placing the body is not smoothed: its position is the new one at once.
        body.Transform.Position = new Vector3(5, 0, 0);
        Assert.Equal(5, body.Position.X, 0.001f);
    }

    [Fact]
    public void What_scripts_move_between_two_fixed_steps_counts_beside_an_interpolated_body()
    {
        // Fixed steps are longer than frames, so some frames run none, and the moved box must be
        // found in those as well.
        GameClock.FixedStep = 0.25f;
        var (body, box) = (Falling(new Vector3(0, 50, 0)), Box(new Vector3(10, 0, 0)));
        body.Interpolation = BodyInterpolation.Interpolate;
        for (var height = 1; height < 10; height++)
        {
            box.Transform.Position = new Vector3(10, height, 0);
            body.Transform.Position = new Vector3(0, height * 100, 0);
            Step();
            Assert.True(Physics.RayCast(new Vector3(10, height, -5), Vector3.UnitZ));
            // A jump of 100 metres may not be shown as a glide between the old and new place; the
            // 5 metres allow for falling.
            Assert.Equal(height * 100, body.Transform.Position.Y, 5f);
        }
    }

    [Theory]
    [InlineData(CollisionMode.Discrete, false)]
    [InlineData(CollisionMode.Continuous, true)]
    public void Only_a_body_that_looks_at_its_way_is_stopped_by_a_thin_wall_at_any_speed(
        CollisionMode mode, bool isStopped)
    {
        Box(new Vector3(10, 0, 0), new Vector3(0.05f, 10, 10));
        var bullet = Falling(Vector3.Zero, new Vector3(0.2f));
        (bullet.UseGravity, bullet.CollisionMode, bullet.Velocity) = (false, mode, new Vector3(300, 0, 0));
        Step(3);
        Assert.Equal(isStopped, bullet.Position.X < 10);
    }

    [Fact]
    public void The_front_of_a_mesh_stops_the_fastest_body_unless_it_may_pass()
    {
        Physics.Gravity = default;
        var floor = Field(40, static (_, _) => 0);
        Rigidbody Shot(float x, float height)
        {
            var shot = Falling(new Vector3(x, height, 0.3f), new Vector3(0.2f));
            // The speed points to the field from either side: 300 m/s, or 6 metres a step, takes a
            // shot from 5 to -1 if nothing stops it.
            shot.Velocity = new Vector3(0, height * -60, 0);
            return shot;
        }

        var (stopped, fromBehind, moved) = (Shot(-8, 5), Shot(-4, -5), Shot(8, 5));
        var (ignored, ghost) = (Shot(0, 5), Shot(4, 5));
        Physics.IgnoreCollision(floor, ignored.GetCollider());
        ghost.GetCollider().IsTrigger = true;
        Physics.Simulate(0.02f);
        Assert.InRange(moved.Position.Y, 0, 1);
        (moved.Transform.Position, moved.Velocity) = (new Vector3(8, -5, 0.3f), default);
        // The body was put behind the field by a script, which must not be taken for a flight
        // through it. With no speed left it has to stay there.
        Physics.Simulate(0.02f);
        Assert.InRange(stopped.Position.Y, 0, 1);
        // It came from the back of the triangles, which lets it pass: -5 plus two steps of 6 is 7.
        Assert.True(fromBehind.Position.Y > 5);
        Assert.True(ignored.Position.Y < -5 && ghost.Position.Y < -5);
        Near(new Vector3(8, -5, 0.3f), moved.Position);
    }

    [Fact]
    public void A_wheel_stays_on_its_axle_when_its_paddles_hit_a_mesh()
    {
        Field(20, static (_, _) => 0);
        var wheel = Falling(new Vector3(0, 2.5f, 0.3f), new Vector3(0.4f));
        // The paddles reach at least 2.6 from an axle 2.5 above the field, so they strike it as
        // the wheel turns.
        foreach (var side in new[] { -2.6f, 2.6f })
            Box(new Vector3(side, 2.5f, 0.3f), new Vector3(0.03f, 0.4f, 0.4f)).Transform.SetParent(wheel.Transform);
        wheel.Constraints = BodyConstraints.Position;
        for (var i = 0; i < 100; i++)
        {
            // The spin is set anew before each step, so the blows cannot bring the wheel to rest.
            // At 20 rad/s a paddle moves about a metre a step.
            wheel.AngularVelocity = new Vector3(0, 0, 20);
            Physics.Simulate(0.02f);
        }

        Near(new Vector3(0, 2.5f, 0.3f), wheel.WorldCentreOfMass);
    }

    [Fact]
    public void What_cannot_be_is_refused()
    {
        var body = Falling(Vector3.Zero);
        Assert.Throws<ArgumentOutOfRangeException>(() => body.Mass = 0);
        Assert.Throws<ArgumentException>(() => body.Velocity = new Vector3(float.NaN));
        Assert.Throws<ArgumentException>(() => body.AddForce(float.PositiveInfinity, 0, 0));
        // A body that belongs to no object has no place to tell, but its mass can be read.
        Assert.Throws<InvalidOperationException>(() => new Rigidbody().Position);
        Assert.Equal(1, new Rigidbody().Mass);
        // Unlike the setters above, the transform takes this value. The world has to live through
        // the steps with it and still give a new body a finite place.
        body.Transform.Position = new Vector3(0, float.NaN, 0);
        Step(3);
        Assert.True(float.IsFinite(Falling(new Vector3(4, 0, 0)).Position.Y));
    }
}
