/*
 * Restarts particles and animations on a parent and its child and checks which of them play and
 * loop. ReplayChildren reaches both objects, while Restart changes just the one it is given.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class ParticleAndAnimationTests(EngineThread engine)
{
    [Fact]
    public void All_below_an_object_starts_again() => engine.Run(() =>
    {
        var holder = new SceneObject("Holder");
        var child = new SceneObject("Child");
        child.Transform.SetParent(holder.Transform);
        var (near, far) = (holder.AddComponent<ParticleSystem>(), child.AddComponent<ParticleSystem>());
        var animation = child.AddComponent<Animation>();
        var clip = new AnimationClip { Name = "turn" };
        animation.AddClip(clip, clip.Name);
        animation.Clip = clip;
        // Both are stopped first, so that only the replay can account for their playing.
        near.Stop();
        animation.Stop();

        holder.AddComponent<ParticleAndAnimation>().ReplayChildren();
        Assert.True(near is { IsPlaying: true, Loop: false } && far is { IsPlaying: true, Loop: false });
        Assert.True(animation is { IsPlayingAny: true, WrapMode: AnimationWrapMode.Once });

        ParticleAndAnimation.Restart(holder, loop: true);
        Assert.True(near.Loop && !far.Loop && animation.WrapMode == AnimationWrapMode.Once);
        ParticleAndAnimation.SetChildrenActive(holder, false);
        // A null object is accepted and changes nothing: the child that was switched off stays
        // off.
        ParticleAndAnimation.RestartAll(null, loop: true);
        Assert.False(child.OwnActive);

        // Whoever has a delay takes it.
        child.SetActive(true);
        child.AddComponent<DelayPlay>().delayTime = 0.05f;
        holder.FindComponent<ParticleAndAnimation>()!.ReplayChildren();
        // The far system waits for its 0.05 s, which the five frames of 0.02 s below exceed.
        Assert.True(near.IsPlaying && !far.IsPlaying);
        GameClock.CaptureFrameRate = 50;
        for (var i = 0; i < 5; i++)
            Runtime.Current.Step();
        Assert.True(far.IsPlaying);
        EngineThread.EndWorld();
    });
}
