namespace Kelmo.Engine;

/// <summary>Adds up all voices. The sound card's thread or the frame loop asks for the sum, one of them only.</summary>
internal sealed class SoundMixer
{
    public const int Frequency = 48_000;

    readonly Lock gate = new();
    readonly List<Voice> voices = [];

    /// <summary>Silence, and every sound keeps its place.</summary>
    public bool IsHeld { get; set; }

    public bool IsIdle => voices.Count == 0;

    public void Play(Voice voice)
    {
        lock (gate)
        {
            voice.Start();
            if (!voices.Contains(voice))
                voices.Add(voice);
        }
    }

    public void Set(Voice voice, VoiceSettings settings)
    {
        lock (gate)
            voice.Set(settings);
    }

    /// <summary>Fills pairs of left and right samples.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (gate)
        {
            foreach (var voice in voices)
                voice.Mix(output, Frequency, IsHeld);
            voices.RemoveAll(static voice => voice.IsOver);
        }

        foreach (ref var sample in output)
            sample = float.IsNaN(sample) ? 0 : Math.Clamp(sample, -1, 1);
    }
}
