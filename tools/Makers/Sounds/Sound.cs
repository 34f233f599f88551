using System.Text;

namespace Kelmo.Makers;

/// <summary>Samples of one or two channels, -1 to 1, in the making.</summary>
internal sealed class Sound(float seconds, int channels = 1)
{
    public const int Rate = 44100;

    readonly float[] samples = new float[(int)(seconds * Rate) * channels];

    public int Length => samples.Length / channels;

    /// <summary>Adds a voice from a moment on; it gives the sample for the time since it began. Pan runs from -1, left,
    /// to 1.</summary>
    public Sound Add(float start, float duration, Func<float, float> voice, float volume = 1, float pan = 0)
    {
        var first = (int)(start * Rate);
        for (var i = 0; i < (int)(duration * Rate); i++)
        {
            // What runs over the end goes on at the beginning, so that loops have no seam.
            var at = (first + i) % Length;
            var sample = voice(i / (float)Rate) * volume;
            if (channels == 1)
            {
                samples[at] += sample;
                continue;
            }

            samples[at * 2] += sample * MathF.Sqrt((1 - pan) / 2);
            samples[at * 2 + 1] += sample * MathF.Sqrt((1 + pan) / 2);
        }

        return this;
    }

    /// <summary>Repeats everything a little later and softer, as a room does.</summary>
    public Sound Echo(float delay, float share)
    {
        var step = (int)(delay * Rate) * channels;
        for (var i = 0; i < samples.Length; i++)
            samples[i] += samples[(i - step + samples.Length) % samples.Length] * share;
        return this;
    }

    public void Save(string path, float peak = 0.8f)
    {
        var loudest = samples.Max(MathF.Abs);
        using var writer = new BinaryWriter(File.Create(path), Encoding.ASCII);
        writer.Write("RIFF"u8);
        writer.Write(36 + samples.Length * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)channels);
        writer.Write(Rate);
        writer.Write(Rate * channels * 2);
        writer.Write((short)(channels * 2));
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(samples.Length * 2);
        foreach (var sample in samples)
            writer.Write((short)(sample / loudest * peak * short.MaxValue));
    }
}
