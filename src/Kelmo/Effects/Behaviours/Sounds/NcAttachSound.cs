using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets a sound be heard, once, some times or again and again.</summary>
public sealed class NcAttachSound : NcEffectBehaviour
{
    public SoundPlayType m_PlayType;

    /// <summary>All effects with the same sound share one source, except with <see cref="SoundPlayType.MultiPlay"/>.</summary>
    public bool m_bSharedAudioSource = true;

    /// <summary>Each time that the object is switched on, not only the first time.</summary>
    public bool m_bPlayOnActive;

    /// <summary>Seconds before the sound.</summary>
    public float m_fDelayTime;

    /// <summary>Seconds from one beginning to the next; 0 is once.</summary>
    public float m_fRepeatTime;

    /// <summary>How often it is heard; 0 is without end.</summary>
    public int m_nRepeatCount;

    public AudioClip? m_AudioClip;
    public int m_nPriority = 128;
    public bool m_bLoop;
    public float m_fVolume = 1;
    public float m_fPitch = 1;

    readonly EffectSound ownSound = new();
    EffectRepeats repeats;
    bool hasBegun;
    bool isLooping;
    bool isHalted;

    /// <summary>Repeats the sound until nobody wants it any more.</summary>
    NsSharedManager? loop;

    bool IsShared => m_bSharedAudioSource && m_PlayType != SoundPlayType.MultiPlay;

    /// <summary>Sounds outlast their effect.</summary>
    internal override float PlayTime(int level) =>
        Math.Max(m_fDelayTime, 0) + Math.Max(m_fRepeatTime, 0) * Math.Max(m_nRepeatCount - 1, 0);

    internal override void StopEmitting() => Halt();

    internal override void OnPutAway() => (hasBegun, isLooping) = (false, false);

    /// <summary>An effect that is shown again goes on with what it had not come to an end with.</summary>
    protected override void Begin()
    {
        if (m_AudioClip == null)
            Complain("it has no sound");
        else if (!hasBegun || m_bPlayOnActive)
            repeats = Repeat(m_fDelayTime, m_fRepeatTime, m_fRepeatTime > 0 ? m_nRepeatCount : 1);
        else if (isLooping)
            repeats = Repeat(0, 0, 1);
        (hasBegun, isHalted) = (true, false);
    }

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (!isHalted && repeats.TakeDue(time) > 0 && m_AudioClip != null)
            Play(StyleOf(m_AudioClip));
    }

    protected override void OnDisabled()
    {
        Halt();
        ownSound.StopLoop();
        if (loop != null && m_AudioClip != null)
            loop.LeaveLoop(StyleOf(m_AudioClip));
        loop = null;
    }

    protected override void OnDestroyed() => ownSound.End();

    /// <summary>What is left of the sound comes when the effect begins anew.</summary>
    void Halt()
    {
        if (!isHalted)
            repeats.GoOnFrom(ReadClock());
        isHalted = true;
    }

    void Play(in SoundStyle sound)
    {
        isLooping = m_bLoop;
        if (!IsShared)
        {
            ownSound.Play(Transform, sound);
            return;
        }

        var shared = NsSharedManager.Of(SceneObject);
        shared.Play(sound, goesOn: m_PlayType == SoundPlayType.UniquePlay, joins: m_bLoop && loop == null);
        loop = m_bLoop ? shared : null;
    }

    SoundStyle StyleOf(AudioClip clip) => new(clip, m_bLoop, m_fVolume, m_fPitch, m_nPriority);
}
