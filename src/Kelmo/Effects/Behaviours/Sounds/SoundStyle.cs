using Kelmo.Engine;

namespace Kelmo;

/// <summary>A clip, and how it is heard.</summary>
readonly record struct SoundStyle(AudioClip Clip, bool Loop, float Volume, float Pitch, int Priority = 128)
{
    const float LeastPitch = 0.01f;

    /// <summary>A source that stands by itself, so that a sound may outlast what it belongs to.</summary>
    public static AudioSource MakeSource(Transform parent)
    {
        var source = new SceneObject("Effect sound").AddComponent<AudioSource>();
        (source.PlaysOnStart, source.Group) = (false, AudioMixerManager.Current.GetGroup(AudioMixerManager.EffectGroup));
        source.Transform.SetParent(parent, keepWorld: false);
        return source;
    }

    /// <summary>From the start.</summary>
    public void Play(AudioSource source)
    {
        source.Stop();
        (source.Clip, source.Priority, source.Loop, source.Volume) = (Clip, Priority, Loop, Volume);

        // A sound that hardly moves on would never end.
        source.Pitch = Pitch >= LeastPitch ? Pitch : 1;
        source.Play();
    }
}
