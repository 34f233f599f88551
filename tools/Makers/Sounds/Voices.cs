namespace Kelmo.Makers;

/// <summary>Instruments: each gives the sample for the time since its note began.</summary>
internal static class Voices
{
    /// <summary>Half steps from the A of 440 Hz.</summary>
    public static float Pitch(float steps) => 440 * MathF.Pow(2, steps / 12);

    /// <summary>A plucked string with a wooden body.</summary>
    public static Func<float, float> Pluck(float pitch) => time =>
    {
        var sum = 0f;
        for (var partial = 1; partial <= 6; partial++)
            sum += MathF.Sin(MathF.Tau * pitch * partial * time) * MathF.Exp(-time * (1.8f + partial * 1.5f)) / partial;
        return sum * MathF.Min(1, time * 400);
    };

    public static Func<float, float> Flute(float pitch, float duration) => time =>
    {
        var vibrato = 0.006f * MathF.Sin(MathF.Tau * 5 * time) * MathF.Min(1, time * 2);
        var breath = MathF.Min(1, time * 9) * MathF.Min(1, MathF.Max(0, duration - time) * 7);
        var phase = MathF.Tau * pitch * (time + vibrato / 31);
        return (MathF.Sin(phase) + 0.25f * MathF.Sin(phase * 2) + 0.08f * MathF.Sin(phase * 3)) * breath;
    };

    public static Func<float, float> Pad(float pitch, float duration) => time =>
    {
        var swell = MathF.Min(1, time / 1.2f) * MathF.Min(1, MathF.Max(0, duration - time) / 1.2f);
        var phase = MathF.Tau * pitch * time;
        return (MathF.Sin(phase * 0.998f) + MathF.Sin(phase * 1.003f) + 0.3f * MathF.Sin(phase * 2)) * swell;
    };

    /// <summary>Air and friction; the higher the tone, the brighter.</summary>
    public static Func<float, float> Noise(float tone, Func<float, float> loudness, int seed = 1)
    {
        var random = new Random(seed);
        var (low, lower) = (0f, 0f);
        return time =>
        {
            low += (random.NextSingle() * 2 - 1 - low) * tone;
            lower += (low - lower) * 0.04f;
            return (low - lower) * loudness(time);
        };
    }

    /// <summary>A tone that slides from one pitch to another.</summary>
    public static Func<float, float> Slide(float from, float to, float duration, float decay)
    {
        var phase = 0f;
        return time =>
        {
            phase += MathF.Tau * float.Lerp(from, to, MathF.Min(1, time / duration)) / Sound.Rate;
            return MathF.Sin(phase) * MathF.Exp(-time * decay) * MathF.Min(1, time * 500);
        };
    }
}
