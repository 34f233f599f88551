using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A row of offsets from the start value, reached one after the other.</summary>
internal sealed class Swings
{
    // More than a screen could show in a second, and no reason to fill the memory.
    const int Most = 1000;

    readonly Vector4[] offsets;
    readonly double[]? ends;

    /// <summary>Each offset is reached after its own number of seconds; without them all take the same.</summary>
    public Swings(Vector4[] offsets, ReadOnlySpan<float> durations = default)
    {
        this.offsets = offsets.Length > 0 ? offsets : [default];
        if (durations.IsEmpty)
            return;
        ends = new double[this.offsets.Length];
        var end = 0.0;
        for (var i = 0; i < ends.Length; i++)
            ends[i] = end += i < durations.Length ? Tween.Clean(durations[i]) : 0;
    }

    public Vector4 Last => offsets[^1];

    /// <summary>Out along the direction and back past the start, ever weaker; elasticity 0 stops at the start.</summary>
    public static Swings Punch(Vector4 direction, int vibrato, float elasticity)
    {
        var offsets = new Vector4[2 * Math.Clamp(vibrato, 1, Most)];
        for (var i = 0; i < offsets.Length - 1; i++)
            offsets[i] = direction * (1 - (float)i / offsets.Length) * (i % 2 == 0 ? 1 : -Math.Clamp(elasticity, 0, 1));
        return new Swings(offsets);
    }

    /// <summary>To and fro in directions that differ by up to <paramref name="randomness"/> degrees.</summary>
    public static Swings Shake(Vector4 strength, int vibrato, float randomness, bool isFlat, bool fadeOut)
    {
        var offsets = new Vector4[Math.Clamp(vibrato, 1, Most) + 1];
        var angle = Random.Shared.NextSingle() * MathF.Tau;
        var spread = Math.Clamp(float.IsNaN(randomness) ? 0 : randomness, 0, 180) * Maths.DegreesToRadians;
        for (var i = 0; i < offsets.Length - 1; i++)
        {
            angle += MathF.PI + (2 * Random.Shared.NextSingle() - 1) * spread;
            var tilt = isFlat ? 0 : (2 * Random.Shared.NextSingle() - 1) * Math.Min(spread, MathF.PI / 2);
            var (sin, cos) = MathF.SinCos(angle);
            var direction = new Vector4(cos * MathF.Cos(tilt), sin * MathF.Cos(tilt), MathF.Sin(tilt), 0);
            offsets[i] = direction * strength * (fadeOut ? 1 - (float)i / offsets.Length : 1);
        }

        return new Swings(offsets);
    }

    public Swings Minus(Vector4 start) => new(Array.ConvertAll(offsets, offset => offset - start), ends);

    public Swing At(double time, double duration)
    {
        var index = 0;
        double from, to;
        if (ends == null)
        {
            var each = duration / offsets.Length;
            index = each > 0 ? (int)Math.Clamp(time / each, 0, offsets.Length - 1) : offsets.Length - 1;
            (from, to) = (index * each, (index + 1) * each);
        }
        else
        {
            while (index < ends.Length - 1 && time >= ends[index])
                index++;
            (from, to) = (index == 0 ? 0 : ends[index - 1], ends[index]);
        }

        // Sums round: the very end must be the last offset itself.
        var isOver = index == offsets.Length - 1 && time >= duration;
        return new Swing(index == 0 ? default : offsets[index - 1], offsets[index], isOver ? to - from : time - from, to - from);
    }

    Swings(Vector4[] offsets, double[]? ends) => (this.offsets, this.ends) = (offsets, ends);
}
