using Kelmo.Engine;

namespace Kelmo;

sealed partial class EffectObject
{
    const float Unknown = -1;
    const float LeastRate = 0.01f;

    float duration = Unknown;

    /// <summary>Seconds at the speed of the first question. Of particles that repeat, one life counts.</summary>
    public float Duration
    {
        get
        {
            if (duration < 0)
                duration = speed == 0 ? Measure() : Measure() / speed;
            return duration;
        }
    }

    /// <param name="clear">Particles of the last time vanish.</param>
    public void Play(bool clear = false)
    {
        if (IsPlaceholder || Node is not { } node)
            return;
        (IsHidden, hasPlayed) = (false, true);
        node.SetActive(true);
        ApplySpeed();
        foreach (var animation in animations)
            animation.Play();
        foreach (var part in particles)
        {
            if (clear)
                part.System.Clear(withChildren: false);
            if (Loops)
                part.System.Loop = true;
            part.System.Play(withChildren: false);
        }
    }

    /// <summary>Nothing is seen of it until it plays again.</summary>
    public void Stop()
    {
        IsHidden = true;
        SetActive(false);
        foreach (var animation in animations)
            animation.Stop();
    }

    public void SetSpeed(float value)
    {
        if (!float.IsFinite(value))
        {
            ClientLog.Warning("The effect {0} refuses a speed of {1}.", EffectName, value);
            return;
        }

        speed = value;
        if (hasPlayed)
            ApplySpeed();
    }

    void ApplySpeed()
    {
        foreach (var animator in animators)
            animator.Speed = speed;
        foreach (var animation in animations)
            if (animation.Clip is { } clip && animation.GetItem(clip.Name) is { } state)
                state.Speed = speed;
        foreach (var part in particles)
            part.System.PlaybackSpeed = speed;
    }

    float Measure()
    {
        var longest = 0f;
        foreach (var part in particles)
            longest = Math.Max(longest, Measure(part.System));
        foreach (var animation in animations)
            if (animation.Clip is { } clip)
                longest = Math.Max(longest, clip.Length);
        if (particles.Count == 0 && animations.Count == 0 && animators.Count > 0 && animators[0].LayerCount > 0)
            longest = animators[0].CurrentState(0).Length;
        return longest;
    }

    static float Measure(ParticleSystem system)
    {
        var seconds = system.StartDelay + system.StartLifetime;
        for (var i = 0; i < system.Bursts.Length; i++)
            seconds += system.Bursts[i].Time + (i > 0 ? system.StartLifetime : 0);
        return system is { Loop: false, EmissionRate: >= LeastRate } ? seconds + system.Duration : seconds;
    }
}
