namespace Kelmo.Engine;

/// <summary>Sources that are made louder and softer together.</summary>
public sealed class AudioMixerGroup : EngineObject
{
    /// <summary>Decibels from here down are silence.</summary>
    const float Silence = -80;

    const float Loudest = 20;

    readonly AudioMixerGroup? parent;
    readonly string? volume;

    internal AudioMixerGroup(AudioMixer mixer, AudioMixerGroup? parent, string? volume) =>
        (Mixer, this.parent, this.volume) = (mixer, parent, volume);

    public AudioMixer Mixer { get; }

    internal string Path => parent == null ? Name : $"{parent.Path}/{Name}";

    /// <summary>The factor for samples, those of the groups above included.</summary>
    internal float Gain
    {
        get
        {
            var above = parent == null ? 1 : parent.Gain;
            if (volume == null || !Mixer.GetFloat(volume, out var decibels))
                return above;
            return decibels <= Silence ? 0 : above * MathF.Pow(10, MathF.Min(decibels, Loudest) / 20);
        }
    }
}
