using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets the particles and animations of its object, and everything below it, begin later. They play once.</summary>
public sealed class DelayPlay : NcEffectBehaviour
{
    /// <summary>Seconds.</summary>
    public float delayTime = 1;

    readonly List<SceneObject> hidden = [];
    ParticleSystem? particles;
    bool playsOnActivation;
    float end;
    bool withBelow;

    public bool IsWaiting { get; private set; }

    /// <summary>Whatever is below counts from the end of the delay.</summary>
    internal override float PlayTime(int level) => Math.Max(delayTime, 0) + TimeOfOthers(level, isOnce: true);

    internal override bool HoldsBack(Component part) => IsWaiting && part.SceneObject == SceneObject;

    /// <summary>Hides what is below and lets everything begin again after the delay.</summary>
    /// <param name="below">Else only what the object itself has begins anew.</param>
    public void Schedule(bool below)
    {
        if (!IsWaiting)
            Hold();
        (end, withBelow, IsWaiting) = (ReadClock() + Amount(delayTime, nameof(delayTime)), below, true);
    }

    protected override void Begin() => Schedule(below: true);

    protected override void OnFrame()
    {
        if (!IsWaiting || ReadClock() < end)
            return;
        LetGo();
        if (withBelow)
            ParticleAndAnimation.RestartAll(SceneObject, loop: false);
        else
            ParticleAndAnimation.Restart(SceneObject, loop: false);
    }

    protected override void OnDisabled()
    {
        if (IsWaiting)
            LetGo();
    }

    void Hold()
    {
        particles = SceneObject.FindComponent<ParticleSystem>();
        if (particles != null)
        {
            // They may only be about to become active.
            playsOnActivation = particles.PlayOnActivation;
            particles.PlayOnActivation = false;
            particles.Stop(withChildren: false);
        }

        SwitchAnimations(on: false);
        for (var i = Transform.ChildCount - 1; i >= 0; i--)
        {
            if (Transform.GetChild(i).SceneObject is not { OwnActive: true } child)
                continue;
            child.SetActive(false);
            hidden.Add(child);
        }
    }

    void LetGo()
    {
        IsWaiting = false;
        if (particles != null)
            particles.PlayOnActivation = playsOnActivation;
        SwitchAnimations(on: true);
        foreach (var child in hidden)
            if (child != null)
                child.SetActive(true);
        hidden.Clear();
    }

    void SwitchAnimations(bool on)
    {
        if (SceneObject.FindComponent<Animator>() is { } animator)
            animator.Enabled = on;
        if (SceneObject.FindComponent<Animation>() is { } animation)
            animation.Enabled = on;
    }
}
