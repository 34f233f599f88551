/*
 * Rewinds particle systems, animations and animators, for a given target or for the object that
 * bears this component. A plain restart takes the target's own components and lets the particle
 * system carry the call downwards, while RestartAll and ReplayChildren visit each transform and
 * restart its object alone. The restarts all end in the private overloads, which set looping
 * before they play.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Starts the particles and animations of objects again.</summary>
public class ParticleAndAnimation : ScriptComponent
{
    /// <summary>Particles also of the objects below.</summary>
    public static void Restart(SceneObject? target, bool loop) => Restart(target, loop, withBelow: true);

    /// <summary>With everything below it, inactive objects too. What waits for its own beginning goes on waiting.</summary>
    public static void RestartAll(SceneObject? target, bool loop)
    {
        if (target == null)
            return;
        // Each object restarts by itself: a call that reached below would replay deep systems once
        // for each ancestor, and would start those that still wait.
        foreach (var part in target.ComponentsBelow<Transform>(inactive: true))
            if (part.FindComponent<DelayPlay>() is not { IsWaiting: true })
                Restart(part.SceneObject, loop, withBelow: false);
    }

    public static void SetChildrenActive(SceneObject? target, bool active)
    {
        // Sets direct children only; for a null target the loop ends before its first step.
        for (var i = 0; target != null && i < target.Transform.ChildCount; i++)
            target.Transform.GetChild(i).SceneObject.SetActive(active);
    }

    /// <summary>Once, with everything below this object, each after its own delay.</summary>
    public void ReplayChildren()
    {
        // A delay of 0 still goes through Schedule; an object with a negative one, or without
        // DelayPlay, restarts at once.
        foreach (var part in this.ComponentsBelow<Transform>(inactive: true))
            if (part.FindComponent<DelayPlay>() is { delayTime: >= 0 } delay)
                delay.Schedule(below: false);
            else
                Restart(part.SceneObject, loop: false, withBelow: false);
    }

    static void Restart(SceneObject? target, bool loop, bool withBelow)
    {
        if (target == null)
            return;
        if (target.FindComponent<ParticleSystem>() is { } particles)
            Restart(particles, loop, withBelow);
        if (target.FindComponent<Animation>() is { } animation)
            Restart(animation, loop);
        if (target.FindComponent<Animator>() is { } animator)
            Restart(animator, loop);
    }

    static void Restart(ParticleSystem particles, bool loop, bool withBelow)
    {
        // Looping is set on this system alone, even when clearing and playing reach below.
        particles.Loop = loop;
        particles.Clear(withBelow);
        particles.Time = 0;
        particles.Play(withBelow);
    }

    static void Restart(Animation animation, bool loop)
    {
        animation.WrapMode = ModeOf(loop);
        animation.Play();
    }

    static void Restart(Animator animator, bool loop)
    {
        // Without a layer or a current clip there is nothing to replay; of several clips the first
        // counts.
        if (animator.LayerCount == 0 || animator.CurrentClips(0) is not [var current, ..])
            return;
        current.Clip.WrapMode = ModeOf(loop);
        animator.Play(current.Clip.Name);
    }

    static AnimationWrapMode ModeOf(bool loop) => loop ? AnimationWrapMode.Loop : AnimationWrapMode.Once;
}
