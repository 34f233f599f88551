/*
 * Checks tweens that move, turn and scale a Transform, along with paths, blends, links to scene
 * objects and the kinds of update. The constructor puts the tested child at the origin of a parent
 * that stands at x = 10, so a mix-up of local and world space shows as an error of 10. Tables of
 * named cases feed the tests of moves, turns and loops played backwards; the rest build their
 * tweens themselves. All but the test of frames move time by hand through Step, with a linear
 * ease.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class TransformTweenTests : IDisposable
{
    readonly Transform parent;
    readonly Transform transform;

    public TransformTweenTests()
    {
        Runtime.Reset();
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultEase = Ease.Linear;
        parent = new SceneObject("parent").Transform;
        parent.Position = new Vector3(10, 0, 0);
        transform = new SceneObject("child").Transform;
        // With false the child keeps its local position of zero and so stands at (10, 0, 0) in the
        // world.
        transform.SetParent(parent, false);
    }

    public void Dispose() => Runtime.Reset();

    /// <summary>
    /// Each case has a name for messages, the start of a tween of 1 second and the expected place
    /// in the world: a local move to (1, 2, 3) ends at (11, 2, 3), and punch and shake end where
    /// they began.
    /// </summary>
    public static TheoryData<string, Func<Transform, Tween>, Vector3> Moves => new()
    {
        { "Move", at => at.Move(new Vector3(1, 2, 3), 1), new Vector3(1, 2, 3) },
        { "MoveY", at => at.MoveY(5, 1), new Vector3(10, 5, 0) },
        { "LocalMove", at => at.LocalMove(new Vector3(1, 2, 3), 1), new Vector3(11, 2, 3) },
        { "LocalMoveZ", at => at.LocalMoveZ(4, 1), new Vector3(10, 0, 4) },
        { "snapped", at => at.Move(new Vector3(1.4f, 2.6f, 3), 1, true), new Vector3(1, 3, 3) },
        { "Jump", at => at.Jump(new Vector3(1, 2, 3), 4, 2, 1), new Vector3(1, 2, 3) },
        { "LocalJump", at => at.LocalJump(Vector3.UnitX, 4, 2, 1), new Vector3(11, 0, 0) },
        { "MovePath", at => at.MovePath([Vector3.UnitX, new Vector3(1, 2, 3)], 1, PathType.Spline), new Vector3(1, 2, 3) },
        { "LocalPath", at => at.LocalPath([Vector3.UnitX, Vector3.UnitZ], 1), new Vector3(10, 0, 1) },
        { "BlendMove", at => at.BlendMove(new Vector3(1, 2, 3), 1), new Vector3(11, 2, 3) },
        { "PunchPosition", at => at.PunchPosition(Vector3.One, 1), new Vector3(10, 0, 0) },
        { "ShakePosition", at => at.ShakePosition(1), new Vector3(10, 0, 0) },
    };

    [Theory]
    [MemberData(nameof(Moves))]
    public void Moves_end_in_their_place(string name, Func<Transform, Tween> start, Vector3 expected)
    {
        var tween = start(transform);
        Assert.Same(transform, tween.target);
        Step(0.47f);
        // Punch and shake end at their start, so only this look on the way shows that they moved
        // at all.
        Assert.True(transform.Position != new Vector3(10, 0, 0), name);
        Step(0.53f);
        Assert.True(Vector3.Distance(expected, transform.Position) < 1e-4f, $"{name}: {transform.Position}");
        // A finished tween is no longer there to be killed, so the count is 0.
        Assert.Equal(0, transform.Kill());
    }

    /// <summary>
    /// Each case gives the angles half way and at the end. RotateTo takes the short way, from 0
    /// down to 270 by way of 315, while the turn by 400 goes all the way: 200 in the middle and 400
    /// - 360 = 40 at the end. The TurnTo targets lie 5 units along x, a yaw of 90; the constraint
    /// leaves out the height of the second one.
    /// </summary>
    public static TheoryData<string, Func<Transform, Tween>, Vector3, Vector3> Turns => new()
    {
        { "RotateTo", at => at.RotateTo(new Vector3(0, 270, 0), 1), new Vector3(0, 315, 0), new Vector3(0, 270, 0) },
        {
            "beyond a turn", at => at.RotateTo(new Vector3(0, 400, 0), 1, RotateMode.BeyondFullTurn),
            new Vector3(0, 200, 0), new Vector3(0, 40, 0)
        },
        {
            "about world axes", at => at.RotateTo(new Vector3(0, 90, 0), 1, RotateMode.AddAboutWorldAxes),
            new Vector3(0, 45, 0), new Vector3(0, 90, 0)
        },
        { "RotateQ", at => at.RotateQ(Maths.FromEuler(new Vector3(40, 0, 0)), 1), new Vector3(20, 0, 0), new Vector3(40, 0, 0) },
        { "TurnTo", at => at.TurnTo(new Vector3(15, 0, 0), 1), new Vector3(0, 45, 0), new Vector3(0, 90, 0) },
        {
            "TurnTo, level", at => at.TurnTo(new Vector3(15, 5, 0), 1, AxisConstraint.Y),
            new Vector3(0, 45, 0), new Vector3(0, 90, 0)
        },
        { "BlendRotate", at => at.BlendRotate(new Vector3(0, 180, 0), 1), new Vector3(0, 90, 0), new Vector3(0, 180, 0) },
    };

    [Theory]
    [MemberData(nameof(Turns))]
    public void Turns_go_their_way(string name, Func<Transform, Tween> start, Vector3 half, Vector3 end)
    {
        start(transform);
        Step(0.5f);
        Assert.True(Vector3.Distance(half, transform.EulerAngles) < 1e-2f, $"{name}: {transform.EulerAngles}");
        Step(0.5f);
        Assert.True(Vector3.Distance(end, transform.EulerAngles) < 1e-2f, $"{name}: {transform.EulerAngles}");
    }

    [Fact]
    public void Own_axes_differ_from_world_axes()
    {
        // After a yaw of 90, forward is world X. A pitch about the object's own X axis then tips
        // forward down to -Y, while a turn about world X leaves it alone.
        transform.EulerAngles = new Vector3(0, 90, 0);
        transform.LocalRotateTo(new Vector3(90, 0, 0), 1, RotateMode.AddAboutOwnAxes);
        Step(1);
        Assert.True(Vector3.Distance(-Vector3.UnitY, transform.Forward) < 1e-4f);
        // The turn before left the object pitched, so the second one needs the same start again.
        transform.EulerAngles = new Vector3(0, 90, 0);
        transform.RotateTo(new Vector3(90, 0, 0), 1, RotateMode.AddAboutWorldAxes);
        Step(1);
        Assert.True(Vector3.Distance(Vector3.UnitX, transform.Forward) < 1e-4f);

        // The world's axes stay the same below a parent that lies on its side.
        var child = new SceneObject("child").Transform;
        child.SetParent(transform, false);
        transform.EulerAngles = new Vector3(0, 0, 90);
        child.LocalRotateTo(new Vector3(0, 90, 0), 1, RotateMode.AddAboutWorldAxes);
        Step(1);
        Assert.True(Vector3.Distance(Vector3.UnitX, child.Forward) < 1e-4f);
        // Another 90 degrees about the vertical of the world take forward from X to -Z; an axis
        // tilted with the parent would lead elsewhere.
        child.BlendLocalRotate(new Vector3(0, 90, 0), 1, RotateMode.AddAboutWorldAxes);
        Step(1);
        Assert.True(Vector3.Distance(-Vector3.UnitZ, child.Forward) < 1e-4f);
    }

    [Fact]
    public void Blends_add_up()
    {
        // Blends add their changes instead of setting a value, so several can drive one property
        // at a time. Both turns are about Y, where own and world axes agree, and give 30 + 60 =
        // 90. The 2 seconds of steps also cover the longer move.
        transform.BlendMove(Vector3.UnitX, 1);
        transform.BlendMove(Vector3.UnitY, 2);
        transform.BlendScale(Vector3.One, 1);
        transform.BlendRotate(new Vector3(0, 30, 0), 1);
        transform.BlendLocalRotate(new Vector3(0, 60, 0), 1, RotateMode.AddAboutOwnAxes);
        for (var i = 0; i < 20; i++)
            Step(0.1f);
        Assert.True(Vector3.Distance(new Vector3(11, 1, 0), transform.Position) < 1e-4f);
        Assert.True(Vector3.Distance(new Vector3(2), transform.LocalScale) < 1e-4f);
        Assert.Equal(90, transform.EulerAngles.Y, 2);
    }

    [Fact]
    public void Whole_numbers_add_up_in_small_steps()
    {
        // Each step is worth 0.05 units, which would round to 0 if steps were rounded one by one.
        // The rounding must therefore go by the whole way covered, to arrive at exactly 10 + 5.
        transform.BlendMove(new Vector3(5, 0, 0), 1, true);
        for (var i = 0; i < 100; i++)
            Step(0.01f);
        Assert.Equal(new Vector3(15, 0, 0), transform.Position);
    }

    [Fact]
    public void Coming_from_the_end_moves_nothing_else()
    {
        transform.LocalPosition = new Vector3(1, 2, 3);
        // From swaps the ends: x jumps to 10 at once and then runs back to 1, while y and z keep
        // their values.
        transform.LocalMoveX(10, 1).From();
        Assert.Equal(new Vector3(10, 2, 3), transform.LocalPosition);
        Step(1);
        Assert.Equal(new Vector3(1, 2, 3), transform.LocalPosition);

        // Here too the object looks along X before the first step and then turns back to where it
        // looked.
        transform.TurnTo(transform.Position + Vector3.UnitX, 1).From();
        Assert.Equal(90, transform.EulerAngles.Y, 3);
        Step(1);
        Assert.Equal(0, transform.EulerAngles.Y, 3);
    }

    /// <summary>
    /// Two passes of the outer sequence make these last 2 seconds, or 4 where the tween itself has
    /// two loops.
    /// </summary>
    public static TheoryData<string, Func<Transform, Tween>> Returning => new()
    {
        { "punch", at => at.PunchPosition(Vector3.One, 1) },
        { "rotation", at => at.RotateTo(new Vector3(80, 90, 0), 1) },
        { "turn", at => at.RotateTo(new Vector3(50, 90, 0), 1, RotateMode.AddAboutOwnAxes).SetLoops(2, TweenLoop.Incremental) },
        { "blend", at => at.BlendMove(Vector3.UnitX, 1).SetLoops(2, TweenLoop.Yoyo) },
    };

    [Theory]
    [MemberData(nameof(Returning))]
    public void Loops_that_went_on_play_back_to_where_they_began(string name, Func<Transform, Tween> start)
    {
        // A start turned about all three axes shows errors in the order of rotations that a plain
        // one would hide.
        transform.EulerAngles = new Vector3(20, 30, 40);
        var (place, forward) = (transform.Position, transform.Forward);
        TweenManager.Sequence().Append(start(transform)).SetLoops(2, TweenLoop.Incremental).SetAutoKill(false);
        // These 4.5 seconds go past the longest case, and as many lead back past the start. The
        // sequence must survive its completion, hence no auto kill.
        for (var i = 0; i < 15; i++)
            Step(0.3f);
        TweenManager.PlayBackwardsAll();
        for (var i = 0; i < 15; i++)
            Step(0.3f);
        Assert.True(Vector3.Distance(place, transform.Position) < 1e-3f, $"{name}: {transform.Position}");
        Assert.True(Vector3.Distance(forward, transform.Forward) < 1e-3f, $"{name}: {transform.EulerAngles}");
    }

    [Fact]
    public void Scales_and_rotation_swings_come_back()
    {
        // Both tweens write z during the first second; the longer one goes on alone and decides it
        // with 5, without disturbing the 2 in x and y.
        transform.ScaleTo(2, 1);
        transform.ScaleZ(5, 2);
        Step(2);
        Assert.Equal(new Vector3(2, 2, 5), transform.LocalScale);
        var rotation = transform.LocalRotation;
        transform.ShakeRotation(1);
        transform.PunchScale(Vector3.One, 1);
        Step(0.33f);
        Assert.NotEqual(rotation, transform.LocalRotation);
        Step(0.67f);
        transform.PunchRotation(new Vector3(0, 45, 0), 1);
        Step(1);
        // The comparison is exact: swings must restore the start itself, not something close to
        // it.
        Assert.Equal((rotation, new Vector3(2, 2, 5)), (transform.LocalRotation, transform.LocalScale));
    }

    [Fact]
    public void Jumps_rise_between_their_landings()
    {
        // Two jumps share the second, 0.5 each. At 0.25 the first is at its top, 3 high and a
        // quarter of the way along; at 0.5 it has landed at x = 2.
        transform.LocalJump(new Vector3(4, 0, 0), 3, 2, 1);
        Step(0.25f);
        Assert.Equal(new Vector3(1, 3, 0), transform.LocalPosition);
        Step(0.25f);
        Assert.Equal(new Vector3(2, 0, 0), transform.LocalPosition);
    }

    [Theory]
    [InlineData(PathType.Straight)]
    [InlineData(PathType.Spline)]
    public void Paths_keep_an_even_pace_and_report_their_points(PathType type)
    {
        var reached = new List<int>();
        // The straight path is 1 + 3 + 4 = 8 units long, or 0.08 for each of the 100 steps.
        transform.LocalPath([new Vector3(1, 0, 0), new Vector3(1, 3, 0), new Vector3(5, 3, 0)], 1, type)
            .OnWaypoint(reached.Add)
            .SetLoops(2, TweenLoop.Yoyo);
        var steps = new List<float>();
        for (var i = 0; i < 100; i++)
        {
            var before = transform.LocalPosition;
            Step(0.01f);
            steps.Add(Vector3.Distance(before, transform.LocalPosition));
        }

        Assert.True(Vector3.Distance(new Vector3(5, 3, 0), transform.LocalPosition) < 1e-3f);
        // Distances are measured straight, so a step across a corner looks shorter. The first
        // corner, after 12.5 steps, is cut in the middle of one: 0.08 / 1.41 is about 0.057, a
        // ratio of 1.41 and still below 1.5.
        Assert.InRange(steps.Max() / steps.Min(), 1, 1.5f);
        Step(0.5f);
        Step(0.5f);
        // The numbers are indices into the given points, without the start. The last point is told
        // twice, on arrival and on setting out again.
        Assert.Equal([0, 1, 2, 2, 1, 0], reached);

        // The turn lies between two steps.
        reached.Clear();
        transform.LocalPath([Vector3.UnitX, Vector3.Zero], 1, type).OnWaypoint(reached.Add).SetLoops(2, TweenLoop.Yoyo);
        // The first point lies at 0.5. The step from 0.9 to 1.1 reaches the last point and leaves
        // it again, so it alone must tell 1 twice.
        Step(0.9f);
        Step(0.2f);
        Step(1);
        Assert.Equal([0, 1, 1, 0], reached);

        // Only the way back of the loop that is shown is played.
        reached.Clear();
        var path = transform.LocalPath([Vector3.UnitX, Vector3.Zero], 1, type).OnWaypoint(reached.Add).SetLoops(3);
        // At 2.7 the third pass has gone by its first point. Rewinding tells that point once more
        // and nothing from the two passes before it.
        Step(2.7f);
        path.SmoothRewind();
        Step(1);
        Assert.Equal([0, 1, 0, 1, 0, 0], reached);

        // Each pass of a sequence that goes on from the last one starts at the first point.
        reached.Clear();
        TweenManager.Sequence()
            .Append(transform.LocalPath([Vector3.UnitX, Vector3.Zero], 1, type).OnWaypoint(reached.Add))
            .SetLoops(2, TweenLoop.Incremental);
        Step(1.7f);
        Step(1);
        Assert.Equal([0, 1, 0, 1], reached);
    }

    [Fact]
    public void A_destroyed_target_ends_its_tweens_silently()
    {
        var move = transform.Move(Vector3.One, 1);
        var jump = transform.Jump(Vector3.One, 1, 1, 1).SetLoops(-1);
        var nested = TweenManager.Sequence().Append(transform.ScaleTo(2, 1)).SetLoops(-1);
        // These two are complete after the first step but stay in the manager, so they show that
        // tweens at rest end with their target as well.
        transform.MoveX(1, 0.1f).SetAutoKill(false);
        TweenManager.Sequence().Append(transform.MoveY(1, 0.1f)).SetAutoKill(false);
        Step(0.1f);
        EngineObject.DestroyNow(transform.SceneObject);
        Step(0.1f);
        Assert.Equal((false, false, false), (move.IsActive, jump.IsActive, nested.IsActive));
        // Null means that no resting tween is left either.
        Assert.Null(TweenManager.PausedTweens());
        Assert.Empty(EngineEar.Lines);
    }

    [Fact]
    public void Linked_tweens_follow_their_object()
    {
        var scene = new SceneObject("link");
        var value = 0f;
        var paused = To().Link(scene, TweenLink.PauseOnDisablePlayOnEnable);
        var restarted = To().Link(scene, TweenLink.PauseOnDisableRestartOnEnable);
        var killed = To().Link(scene, TweenLink.KillOnDisable);
        // A later link to null leaves the first one in force: this tween too must be gone once the
        // scene object is destroyed.
        var bound = To().Link(scene).Link(null);
        Step(1);
        scene.SetActive(false);
        Step(1);
        Assert.Equal((false, false, false, true), (paused.IsPlaying, restarted.IsPlaying, killed.IsActive, bound.IsPlaying));
        scene.SetActive(true);
        Step(1);
        // While the object was off, only the tween without a rule for it went on, to 2. The last
        // second then takes the paused one from 1 to 2, the restarted one from 0 to 1 and the
        // bound one to 3.
        Assert.Equal((2, 1, 3), (paused.Position, restarted.Position, bound.Position));
        EngineObject.DestroyNow(scene);
        Step(1);
        Assert.Equal(0, TweenManager.PlayingCount());

        Tween To() => TweenManager.To(() => value, next => value = next, 1, 10);
    }

    [Fact]
    public void Frames_move_tweens_of_each_kind()
    {
        var clock = Runtime.Current.Clock;
        // A frame and a fixed step both last 0.125 seconds, so each frame brings one of each, and
        // two frames move a tween from 0 to 10 a quarter of its way, to 2.5.
        clock.CaptureFrameRate = 8;
        clock.FixedStep = 0.125;
        var places = new Vector3[4];
        for (var i = 0; i < 4; i++)
        {
            // The callback must capture a variable of this pass: i is shared by the whole loop and
            // would be 4, outside the array, by the time it is called.
            var kind = (TweenUpdate)i;
            TweenManager.To(next => places[(int)kind].X = next, 0, 10, 1).SetUpdate(kind);
        }

        Runtime.Current.Step();
        Runtime.Current.Step();
        // The last kind stays at 0 because frames do not move it.
        Assert.Equal([2.5f, 2.5f, 2.5f, 0], places.Select(place => place.X));
        clock.TimeScale = 0;
        // With true the tween ignores the time scale: it gets its 0.125 seconds while the others
        // stand still at scale 0.
        var independent = transform.LocalMove(Vector3.One, 1).SetUpdate(TweenUpdate.Frame, true);
        Runtime.Current.Step();
        Assert.Equal((2.5f, 0.125f), (places[0].X, independent.Position));
    }

    static void Step(float seconds) => TweenManager.ManualUpdate(seconds, seconds);
}
