using Kelmo.Engine;

namespace Kelmo;

/// <summary>A source of sound for one part of an effect.</summary>
sealed class EffectSound
{
    AudioSource? source;

    public void Play(Transform place, in SoundStyle sound)
    {
        if (source == null)
        {
            source = SoundStyle.MakeSource(EffectTree.OutsideOf(place.SceneObject));
            if (place.FindComponent<AudioSource>() is { } authored)
                HearLike(source, authored);
        }

        source.Transform.Position = place.Position;
        sound.Play(source);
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

    /// <summary>An effect may say by a source of its own from how far its sounds are heard.</summary>
    static void HearLike(AudioSource source, AudioSource authored)
    {
        (source.SpatialBlend, source.RollOff, source.DopplerLevel) =
            (authored.SpatialBlend, authored.RollOff, authored.DopplerLevel);
        (source.MinDistance, source.MaxDistance) = (authored.MinDistance, authored.MaxDistance);
    }
}
