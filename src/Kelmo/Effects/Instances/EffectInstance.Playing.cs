using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What all parts of an effect do together. Parts that scripts have destroyed do nothing.
sealed partial class EffectInstance
{
    /// <summary>Templates that hold each other are measured so far.</summary>
    const int MostLevels = 5;

    const float LeastRate = 0.01f;

    /// <summary>Ten minutes. What lasts longer has no end that anybody sees, and does not count.</summary>
    const float MostSeconds = 600;

    public int CountPlayingSystems
    {
        get
        {
            var count = 0;
            foreach (var part in particles)
                if (part.System != null && part.System.IsPlaying)
                    count++;
            return count;
        }
    }

    public int CountParticles
    {
        get
        {
            var count = 0;
            foreach (var part in particles)
                if (part.System != null && part.System.IsPlaying)
                    count += part.System.Count;
            return count;
        }
    }

    /// <summary>Seconds that the effect of a template lasts at normal speed. Of particles that repeat, one life counts.</summary>
    /// <param name="isOnce">Nothing repeats, whatever the template says.</param>
    public static float Measure(SceneObject template, int level, bool isOnce = false)
    {
        if (level > MostLevels)
            return 0;
        var longest = 0f;
        EffectTree.Each<Component>(template, component => longest = Longer(longest, component switch
        {
            ParticleSystem system => Measure(system, isOnce),
            Animation { Clip: { } clip } => clip.Length,
            NcEffectBehaviour behaviour => behaviour.PlayTime(level),
            _ => 0,
        }));
        return longest;
    }

    /// <summary>Seconds at normal speed, without what is left out.</summary>
    public float Measure()
    {
        var longest = 0f;
        foreach (var part in particles)
            if (IsShown(part.System))
                longest = Longer(longest, Measure(part.System));
        foreach (var (animation, _) in animations)
            if (animation != null && animation.Clip is { } clip)
                longest = Longer(longest, clip.Length);
        foreach (var behaviour in behaviours)
            if (IsShown(behaviour))
                longest = Longer(longest, behaviour.PlayTime(0));
        if (longest == 0 && particles.Count == 0 && animations.Count == 0 && animators.Count > 0
            && animators[0].Animator is { LayerCount: > 0 } first)
            longest = first.CurrentState(0).Length;
        return longest;
    }

    /// <summary>Begins what does not begin by itself.</summary>
    /// <param name="loops">Particles repeat.</param>
    /// <param name="clear">Particles of the last time vanish.</param>
    public void Play(bool loops, bool clear)
    {
        foreach (var (animation, _) in animations)
            if (animation != null && !IsAnsweredFor(animation.Name) && !IsHeldBack(animation))
                animation.Play();
        foreach (var part in particles)
        {
            if (!IsShown(part.System) || IsHeldBack(part.System))
                continue;
            if (clear)
                part.System.Clear(withChildren: false);
            if (loops)
                part.System.Loop = true;
            part.System.Play(withChildren: false);
        }
    }

    /// <summary>
    /// Lets everything begin anew that does not do so by being switched on. First all give back what they have changed.
    /// </summary>
    public void Restart()
    {
        var playing = behaviours.FindAll(static behaviour => behaviour != null && behaviour.IsActiveAndEnabled);
        playing.ForEach(static behaviour => behaviour.Interrupt());
        BringBack();
        playing.ForEach(static behaviour => behaviour.BeginAnew());
    }

    public void NoteEnd(SceneObject part)
    {
        if (part != Node && !ended.Contains(part))
            ended.Add(part);
    }

    /// <summary>Parts that have ended are there again.</summary>
    public void BringBack()
    {
        SceneObject[] parts = [.. ended];
        ended.Clear();
        foreach (var part in parts)
            if (part != null)
                part.SetActive(true);
    }

    /// <summary>Parts that lie on the ground get its height, each at its own place. Without ground all lie flat.</summary>
    /// <param name="middle">Where the effect itself stands on the ground.</param>
    /// <param name="isAttached">Then all parts do that can.</param>
    public void FollowGround(Vector3 middle, bool isAttached = false)
    {
        if (groundParts.Count == 0)
            return;
        var hasGround = Ground.Find(middle, out var ground);
        foreach (var part in groundParts)
        {
            if (part == null || !isAttached && part.effectchange != ChangeTransMode.Height)
                continue;
            var place = part.Transform.Position;
            if ((place.X, place.Z) != (middle.X, middle.Z))
                part.ApplyHeight(hasGround && Ground.Find(place, out var below) ? below.Point.Y - ground.Point.Y : 0);
        }
    }

    public void StopAnimations()
    {
        foreach (var (animation, _) in animations)
            if (animation != null)
                animation.Stop();
    }

    /// <summary>What goes on stands still, and what is over stays so.</summary>
    public void SetPaused(bool paused)
    {
        foreach (var part in particles)
        {
            if (part.System == null)
                continue;
            if (paused)
                part.System.Pause(withChildren: false);
            else if (part.System.IsPaused)
                part.System.Play(withChildren: false);
        }

        foreach (var behaviour in behaviours)
            if (behaviour != null)
                behaviour.IsPaused = paused;
    }

    /// <summary>A factor on the speeds that the parts came with.</summary>
    public void SetSpeed(float speed)
    {
        foreach (var (animator, own) in animators)
            if (animator != null)
                animator.Speed = own * speed;
        foreach (var (animation, _) in animations)
            if (animation != null && animation.Clip is { } clip && animation.GetItem(clip.Name) is { } state)
                state.Speed = speed;
        foreach (var part in particles)
            if (part.System != null)
                part.System.PlaybackSpeed = part.Speed * speed;
        foreach (var behaviour in behaviours)
            if (behaviour != null)
                behaviour.Speed = speed;
    }

    public void SetEmission(bool on)
    {
        IsQuiet = !on;
        foreach (var part in particles)
            if (part.System != null)
                part.System.Emitting = on;
    }

    public void ScaleParticles(float factor)
    {
        foreach (var part in particles)
            if (part.System != null)
                part.System.StartSize *= factor;
    }

    /// <summary>To a point so far ahead of the effect itself.</summary>
    public void TurnParticlesAhead(float distance)
    {
        var point = Node.Transform.Position + distance * Node.Transform.Forward;
        foreach (var part in particles)
            if (part.System != null && part.System.SceneObject != Node)
                part.System.Transform.LookAt(point, Node.Transform.Up);
    }

    static float Measure(ParticleSystem system, bool isOnce = false)
    {
        var seconds = system.StartDelay + system.StartLifetime;
        for (var i = 0; i < system.Bursts.Length; i++)
            seconds += system.Bursts[i].Time + (i > 0 ? system.StartLifetime : 0);
        return (isOnce || !system.Loop) && system.EmissionRate >= LeastRate ? seconds + system.Duration : seconds;
    }

    static float Longer(float longest, float seconds) => seconds > longest && seconds <= MostSeconds ? seconds : longest;

    /// <summary>The root itself may still be off.</summary>
    bool IsShown(Component part)
    {
        if (part == null)
            return false;
        for (var place = part.Transform; place != null && place != Node.Transform; place = place.Parent)
            if (!place.SceneObject.OwnActive)
                return false;
        return true;
    }

    bool IsHeldBack(Component part)
    {
        foreach (var behaviour in behaviours)
            if (behaviour != null && behaviour.HoldsBack(part))
                return true;
        return false;
    }

    bool IsAnsweredFor(string clip)
    {
        foreach (var behaviour in behaviours)
            if (behaviour != null && behaviour.AnswersFor(clip))
                return true;
        return false;
    }
}
