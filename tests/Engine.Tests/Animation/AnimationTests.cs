/*
 * Checks how the Animation component poses an object from named clips: wrap modes, fades, queues,
 * cut clips, curves on single numbers, and copies. Add builds a puppet with two arms, and most
 * tests read the result as the height of an arm. The inherited Step moves the world by a tenth of
 * a second per count, so Step(5) is half of a one-second clip. Lines, also inherited, holds the
 * messages reported during a test.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Clips, and the component that plays them by name.</summary>
public sealed class AnimationTests : EmptyWorld
{
    const float Near = 1e-4f;

    [Fact]
    public void A_clip_plays_once_and_leaves_things_at_its_end()
    {
        var puppet = Add(("up", Puppet.Clip(0, 1)), ("high", Puppet.Clip(5, 5, "left")));
        // No default clip is set, so the nameless Play only returns false; the unknown name also
        // leaves the one message that the last line looks for.
        Assert.False(puppet.Play());
        Assert.False(puppet.Play("down"));
        Assert.True(puppet.Play("up"));
        Step(5);
        Assert.Equal(0.5f, Puppet.Left(puppet), Near);
        Assert.True(puppet.IsPlaying("up"));
        Step(6);
        Assert.False(puppet.IsPlayingAny);
        Assert.Equal(1, Puppet.Left(puppet), Near);

        puppet.Play("high");
        Step(1);
        Assert.Equal((5, 1), (Puppet.Left(puppet), Puppet.Right(puppet)));
        Assert.Contains("down", Assert.Single(Lines).Text, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(AnimationWrapMode.Loop, 0.2f, true)]
    [InlineData(AnimationWrapMode.PingPong, 0.8f, true)]
    [InlineData(AnimationWrapMode.HoldEnd, 1, true)]
    [InlineData(AnimationWrapMode.Once, 1, false)]
    [InlineData(AnimationWrapMode.Default, 1, false)]
    public void What_follows_the_end_is_up_to_the_wrap_mode(AnimationWrapMode mode, float height, bool isPlaying)
    {
        var puppet = Add(("up", Puppet.Clip(0, 1)));
        puppet.WrapMode = mode;
        puppet.Play("up");
        // At 1.2 seconds a one-second clip is 0.2 past its end: Loop shows 0.2, PingPong has come
        // back down to 0.8, and the others stay at 1, where only HoldEnd still counts as playing.
        Step(12);
        Assert.Equal(height, Puppet.Left(puppet), Near);
        Assert.Equal(isPlaying, puppet.IsPlaying("up"));
    }

    [Fact]
    public void Clips_fade_into_each_other_and_end()
    {
        var puppet = Add(("low", Puppet.Clip(0, 0)), ("high", Puppet.Clip(10, 10)));
        puppet.WrapMode = AnimationWrapMode.Loop;
        puppet.CrossFade("low");
        puppet.CrossFade("high", 0.4f);
        // One tenth of a 0.4 second fade gives the new clip a quarter of the weight: 0.75 * 0 +
        // 0.25 * 10 = 2.5.
        Step(1);
        Assert.Equal(2.5f, Puppet.Left(puppet), Near);
        Step(3);
        Assert.Equal(10, Puppet.Left(puppet), Near);
        Assert.False(puppet.IsPlaying("low"));

        // A fade time of 0 gives full weight at once. Two clips of weight 1 on one layer share it
        // evenly, hence (0 + 10) / 2 = 5.
        puppet.Blend("low", 1, 0);
        Step(1);
        Assert.Equal(5, Puppet.Left(puppet), Near);

        // A higher layer covers the others as far as its weight goes.
        puppet["low"]!.Layer = 1;
        // The upper layer takes 0.2 and leaves 0.8 to the one below: 0.2 * 0 + 0.8 * 10 = 8.
        puppet["low"]!.Weight = 0.2f;
        Step(1);
        Assert.Equal(8, Puppet.Left(puppet), Near);
    }

    [Fact]
    public void Queued_clips_wait_for_their_turn()
    {
        var puppet = Add(("up", Puppet.Clip(0, 1)), ("down", Puppet.Clip(1, 0, 0.5f)));
        puppet.Play("up");
        var queued = puppet.PlayQueued("down");
        var last = puppet.PlayQueued("up");
        // The turns last 1, 0.5 and 1 seconds, so the checks at 0.9, 1.3, 1.7 and 2.9 seconds fall
        // inside the first, second and third turn and after the last.
        Step(9);
        Assert.False(queued.Enabled);
        Step(4);
        Assert.True(queued.Enabled);
        Assert.False(last.Enabled);
        Assert.Equal(2, puppet.ClipCount());
        Step(4);
        Assert.True(last.Enabled);
        Step(12);
        Assert.False(puppet.IsPlayingAny);
        Assert.Throws<ArgumentException>(() => puppet.PlayQueued("sideways"));

        var stopped = puppet.PlayQueued("up", AnimationQueueMode.AtOnce);
        // A state made for the queue goes away once it is stopped, so its name finds nothing after
        // the next step.
        puppet.Stop();
        Step();
        Assert.Null(puppet.GetItem(stopped.Name));
    }

    [Fact]
    public void Some_frames_of_a_clip_make_another()
    {
        var clip = Puppet.Clip(0, 10);
        clip.FrameRate = 10;
        clip.SetCurve("left", typeof(Light), "Intensity", AnimationCurve.Linear(0, 0, 1, 100));
        var puppet = Add(("all", clip));
        var lamp = puppet.Transform.Find("left")!.SceneObject.AddComponent<Light>();
        // Frames 2 to 6 at 10 frames a second last 0.4 seconds. The loop frame adds a tenth that
        // leads back to the first height, so time 0.45 lies halfway between 6 and 2, at 4.
        puppet.AddClip(clip, "part", 2, 6, loopFrame: true);
        var state = puppet["part"]!;
        Assert.Equal(0.5f, state.Length, Near);
        (state.Enabled, state.Weight) = (true, 1);
        foreach (var (time, height) in ((float, float)[])[(0, 2), (0.1f, 3), (0.4f, 6), (0.45f, 4), (0.5f, 2)])
        {
            state.Time = time;
            puppet.Sample();
            Assert.Equal(height, Puppet.Left(puppet), 1e-3f);
            Assert.Equal(height * 10, lamp.Intensity, 1e-2f);
        }

        Assert.Throws<ArgumentOutOfRangeException>(() => puppet.AddClip(clip, "none", 3, 3));
    }

    [Fact]
    public void Curves_move_any_number_of_a_component()
    {
        var clip = new AnimationClip();
        var target = new SceneObject("lamp");
        var lamp = target.AddComponent<Light>();
        clip.SetCurve("", typeof(Light), "Colour.G", AnimationCurve.Constant(0, 2, 0.25f));
        clip.SetCurve("", typeof(Light), "enabled", AnimationCurve.Constant(0, 2, 0));
        clip.SetCurve("", typeof(Transform), "LocalEulerAngles.Y", AnimationCurve.Linear(0, 0, 2, 180));
        clip.SampleOn(target, 1);
        Assert.Equal((0.25f, false), (lamp.Colour.G, lamp.Enabled));
        Assert.Equal(90, target.Transform.EulerAngles.Y, 1e-3f);

        clip.SetCurve("", typeof(Light), "Colour.G", null);
        clip.SetCurve("", typeof(Transform), "LocalEulerAngles.Y", null);
        // The curve for enabled is still there: null takes away only the curve that it names.
        Assert.False(clip.IsEmpty);
        clip.ClearCurves();
        Assert.Equal((true, 0f), (clip.IsEmpty, clip.Length));
        // A curve drives one number of a component, so a whole colour, a path that goes on past a
        // number and a class that is no component are refused like an unknown name.
        foreach (var (type, name) in ((Type, string)[])[(typeof(Light), "Smell"), (typeof(Light), "Colour"),
            (typeof(Light), "Colour.G.B"), (typeof(string), "Length")])
            Assert.Throws<ArgumentException>(() => clip.SetCurve("", type, name, new AnimationCurve()));
    }

    [Fact]
    public void What_no_clip_moves_is_left_to_others()
    {
        var clip = new AnimationClip { WrapMode = AnimationWrapMode.Loop };
        clip.SetCurve("", typeof(Transform), "LocalPosition.Y", AnimationCurve.Linear(0, 0, 1, 1));
        clip.SetCurve("", typeof(Transform), "LocalEulerAngles.Y", AnimationCurve.Linear(0, 0, 1, 90));
        var coin = new SceneObject("coin").AddComponent<Animation>();
        coin.AddClip(clip, "spin");
        coin.Play("spin");
        Step();
        // The clip is already running when these are set. Its Y overrides the 9 and reaches 0.5,
        // while X, Z and the scale have no curve and keep their values.
        coin.Transform.LocalPosition = new Vector3(3, 9, 4);
        coin.Transform.LocalScale = new Vector3(2);
        Step(4);
        Assert.Equal((new Vector3(3, 0.5f, 4), new Vector3(2)),
            (coin.Transform.LocalPosition, coin.Transform.LocalScale));
        Assert.Equal(45, coin.Transform.EulerAngles.Y, 1e-3f);
    }

    [Fact]
    public void Rotation_curves_take_the_short_way_once_they_are_aligned()
    {
        var clip = new AnimationClip();
        // The negated quaternion is the same rotation, but its W is below zero while the curve
        // starts at 1. Interpolated as it stands it would turn the long way; aligned, its middle
        // is half a radian.
        var end = -Quaternion.CreateFromYawPitchRoll(1, 0, 0);
        foreach (var (name, from, to) in ((string, float, float)[])[("X", 0, end.X), ("Y", 0, end.Y), ("Z", 0, end.Z),
            ("W", 1, end.W)])
            clip.SetCurve("", typeof(Transform), "LocalRotation." + name, AnimationCurve.Linear(0, from, 1, to));
        clip.EnsureRotationContinuity();
        var target = new SceneObject("door");
        clip.SampleOn(target, 0.5f);
        Assert.Equal(0.5f * Maths.RadiansToDegrees, target.Transform.EulerAngles.Y, 1e-2f);
    }

    [Fact]
    public void A_copy_has_the_clips_and_plays_from_the_start()
    {
        var puppet = Add(("up", Puppet.Clip(0, 1)));
        puppet.Clip = Puppet.Clip(4, 5);
        // Becoming active starts the default clip, without a call of Play.
        puppet.SceneObject.SetActive(false);
        puppet.SceneObject.SetActive(true);
        Step(5);
        Assert.Equal(4.5f, Puppet.Left(puppet), Near);
        var copy = (Animation)EngineObject.Copy(puppet);
        Assert.Equal(2, copy.ClipCount());
        Step(1);
        Assert.Equal(4.6f, Puppet.Left(puppet), Near);
        Assert.Equal(4.1f, Puppet.Left(copy), Near);
        Assert.Same(puppet.GetClip("up"), copy.GetClip("up"));
    }

    [Fact]
    public void A_copy_knows_how_each_part_stood_whatever_it_plays_first()
    {
        var puppet = Add(("left", Puppet.Clip(10, 10, "left")), ("right", Puppet.Clip(10, 10, "right")));
        puppet.Transform.Find("left")!.LocalPosition = new Vector3(0, 2, 0);
        puppet.Transform.Find("right")!.LocalPosition = new Vector3(0, 6, 0);
        puppet.Play("right");
        Step(1);
        puppet.Play("left");
        Step(1);
        var copy = (Animation)EngineObject.Copy(puppet);
        copy.Play("left");
        // Half the weight lets the resting height through: 0.5 * 10 + 0.5 * 2 = 6. Had the copy
        // taken the raised arm for its rest, the result would be 10.
        copy["left"]!.Weight = 0.5f;
        Step(1);
        Assert.Equal(6, Puppet.Left(copy), Near);
    }

    static Animation Add(params (string Name, AnimationClip Clip)[] clips)
    {
        var puppet = Puppet.Add(Puppet.Controller()).SceneObject;
        // The puppet comes with an Animator, which must go before the player is added, so that the
        // two do not move the same arms.
        EngineObject.DestroyNow(puppet.FindComponent<Animator>());
        var player = puppet.AddComponent<Animation>();
        foreach (var (name, clip) in clips)
            player.AddClip(clip, name);
        return player;
    }
}
