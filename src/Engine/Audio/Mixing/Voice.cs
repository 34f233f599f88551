using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One playing sound. The mixer's lock guards everything but <see cref="IsPlaying"/>.</summary>
internal sealed class Voice(SampleStore samples)
{
    VoiceSettings settings;
    Vector4 gains;
    double position;
    bool isFresh = true;
    volatile bool isPlaying;

    public bool IsPlaying => isPlaying;

    /// <summary>Neither plays nor fades away any more.</summary>
    public bool IsOver => !isPlaying && IsSilent;

    bool IsSilent => gains == Vector4.Zero;

    /// <summary>From where it was stopped.</summary>
    public void Start() => isPlaying = true;

    public void Stop() => isPlaying = false;

    public void Set(VoiceSettings newSettings) => settings = newSettings;

    /// <summary>
    /// Adds the sound to pairs of left and right samples. One that was stopped or is held fades away in them and keeps
    /// its place.
    /// </summary>
    public void Mix(Span<float> output, int frequency, bool isHeld)
    {
        var goesOn = isPlaying && !isHeld;
        if (!goesOn && IsSilent)
            return;
        var place = position;
        var channels = samples.Channels;

        // In this order: what is complete has grown to its full length before.
        var isWhole = samples.IsComplete;
        var ready = samples.Ready;
        var second = channels > 1 ? 1 : 0;
        var step = settings.Pitch * samples.Frequency / (double)frequency;
        var (a, b, c, d) = settings.Gains;
        var target = goesOn ? new Vector4(a, b, c, d) : Vector4.Zero;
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
                    (isPlaying, target) = (false, Vector4.Zero);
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
        if (!goesOn)
            position = place;
    }
}
