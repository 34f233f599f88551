using Kelmo.Engine;

namespace Kelmo;

sealed partial class EffectObject
{
    /// <summary>Seconds at normal speed, once somebody has asked.</summary>
    float? length;

    /// <summary>
    /// Seconds at the present speed, unless the effect has a time of its own. Of particles that repeat, one life counts.
    /// </summary>
    public float Duration => OwnTime ?? (length ??= instance?.Measure() ?? 0) / (speed == 0 ? 1 : speed);

    float? OwnTime => Node.OrNull()?.FindComponent<ParticleTimeout>() is { Timeout: >= 0 and < float.PositiveInfinity } own ? own.Timeout : null;

    /// <param name="clear">Particles of the last time vanish.</param>
    public void Play(bool clear = false)
    {
        if (instance == null || Node is not { } node)
            return;
        (IsHidden, hasPlayed) = (false, true);

        // Before it is shown: its parts begin with the speed that they are to have.
        instance.SetPaused(false);
        instance.SetSpeed(speed);
        instance.Switch(on: true);
        instance.Play(Loops, clear);
        instance.FollowGround(node.Transform.Position);
    }

    /// <summary>Nothing is seen of it until it plays again.</summary>
    public void Stop()
    {
        SetHidden(true);
        instance?.StopAnimations();
    }

    /// <summary>To be called before it plays, when it does so already.</summary>
    public void Restart() => instance?.Restart();

    public void SetSpeed(float value)
    {
        if (!float.IsFinite(value))
        {
            ClientLog.Warning("The effect {0} refuses a speed of {1}.", EffectName, value);
            return;
        }

        speed = value;
        if (hasPlayed)
            instance?.SetSpeed(value);
    }
}
