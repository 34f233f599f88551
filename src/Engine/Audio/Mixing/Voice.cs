using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One playing sound. The mixer's lock guards everything but <see cref="IsPlaying"/>.</summary>
internal sealed class Voice
{
    SampleStore? store;
    VoiceSettings settings;
    Vector4 gains;
    double position;
    bool isFresh;
    volatile bool isPlaying;

    public bool IsPlaying => isPlaying;

    public void Start(SampleStore samples, bool fromPause)
    {
        if (!fromPause || samples != store)
            position = 0;
        (store, isFresh, isPlaying) = (samples, true, true);
    }

    public void Stop() => isPlaying = false;

    public void Set(VoiceSettings newSettings) => settings = newSettings;

    /// <summary>Adds the sound to pairs of left and right samples.</summary>
    public void Mix(Span<float> output, int frequency)
    {
        var samples = store!;
        var channels = samples.Channels;

        // In this order: what is complete has grown to its full length before.
        var isWhole = samples.IsComplete;
        var ready = samples.Ready;
        var second = channels > 1 ? 1 : 0;
        var step = settings.Pitch * samples.Frequency / (double)frequency;
        var (a, b, c, d) = settings.Gains;
        var target = new Vector4(a, b, c, d);
        if (isFresh)
            gains = target;
        isFresh = false;

        // Gains glide to their new values, else every frame would be heard as a click.
        var change = (target - gains) / (output.Length / 2);
        for (var i = 0; i < output.Length; i += 2)
        {
            var at = (int)position;
            if (at >= ready)
            {
                // The decoder is late: the sound waits for it.
                if (!isWhole)
                    break;
                if (!settings.IsLooping || ready == 0)
                {
                    isPlaying = false;
                    break;
                }

                position %= ready;
                at = (int)position;
            }

            var part = (float)(position - at);
            var next = at + 1 < ready ? at + 1 : settings.IsLooping ? 0 : at;
            var (from, to) = (at * channels, next * channels);
            var left = samples[from] + (samples[to] - samples[from]) * part;
            var right = samples[from + second] + (samples[to + second] - samples[from + second]) * part;
            output[i] += left * gains.X + right * gains.Y;
            output[i + 1] += left * gains.Z + right * gains.W;
            gains += change;
            position += step;
        }

        gains = target;
    }
}
