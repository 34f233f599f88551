using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A source of sound for a part of an effect. It stands by itself, so that a sound may outlast what it belongs to.
/// </summary>
sealed class EffectSound
{
    AudioSource? source;

    public void Play(Transform place, AudioClip clip, bool loop, float volume, float pitch)
    {
        if (source == null)
        {
            source = new SceneObject("Effect sound").AddComponent<AudioSource>();
            source.PlaysOnStart = false;
            source.Transform.SetParent(EffectTree.Outside, keepWorld: false);
        }

        source.Transform.Position = place.Position;
        source.Stop();
        (source.Clip, source.Loop, source.Volume, source.Pitch) = (clip, loop, volume, pitch);
        source.Play();
    }

    /// <summary>Only what would never end.</summary>
    public void StopLoop()
    {
        if (source != null && source.Loop)
            source.Stop();
    }

    public void End()
    {
        if (source != null)
            EngineObject.Destroy(source.SceneObject);
    }
}
