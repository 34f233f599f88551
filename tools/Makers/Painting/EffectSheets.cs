using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Pictures of effects that move: tiles that are shown one after the other, row by row, and clouds that drift.</summary>
internal static class EffectSheets
{
    const int Side = 64;

    public static IEnumerable<(string Name, Picture Picture)> All()
    {
        yield return ("flame", Sheet(4, 4, Flame));
        yield return ("burst", Sheet(4, 4, Burst));
        yield return ("glyph", Sheet(4, 2, Glyph));
        yield return ("mist", new Picture(128, 128).Fill(static _ => -1, static at => Mist(at / 128)));
        yield return ("flow", new Picture(64, 64).Fill(static _ => -1, static at => Flow(at / 64)));
    }

    /// <summary>Each tile sees its place, from -1 to 1, and its share of the time.</summary>
    static Picture Sheet(int columns, int rows, Func<Vector2, float, Vector4> paint) => new Picture(columns * Side, rows * Side)
        .Fill(static _ => -1, point =>
        {
            var (x, y) = ((int)(point.X / Side), (int)(point.Y / Side));
            var at = (point - new Vector2(x, y) * Side) / (Side / 2f) - Vector2.One;
            return paint(at, (y * columns + x) / (float)(columns * rows));
        });

    /// <summary>Its last moment leads back to the first.</summary>
    static Vector4 Flame(Vector2 at, float time)
    {
        var height = (1 - at.Y) / 2;
        var sway = 0.22f * height * MathF.Sin(MathF.Tau * (time + height))
            + 0.1f * height * MathF.Sin(MathF.Tau * (2 * time + 2 * height));
        var width = 0.55f * MathF.Pow(Math.Max(1 - height, 0), 0.8f) * MathF.Min(1, 6 * height)
            * (1 + 0.15f * MathF.Sin(MathF.Tau * (time - height)));
        var heat = Math.Clamp(1 - MathF.Abs(at.X - sway) / Math.Max(width, 0.01f), 0, 1);
        return new Vector4(1, 0.35f + 0.65f * heat, 0.1f + 0.7f * heat * heat * (1 - height), Math.Clamp(heat * 2.2f, 0, 1));
    }

    static Vector4 Burst(Vector2 at, float time)
    {
        var (angle, far) = (MathF.Atan2(at.Y, at.X), at.Length());
        var edge = (0.25f + 0.65f * MathF.Sqrt(time)) * (1 + 0.1f * MathF.Sin(7 * angle + 3 * time));
        var ring = MathF.Exp(-40 * (1 - 0.6f * time) * MathF.Pow(far - edge, 2)) + (1 - time) * Math.Max(0, 1 - far / edge);
        return new Vector4(1, 0.9f - 0.5f * time, 0.6f * (1 - time),
            Math.Clamp(ring * (1 - time * time), 0, 1) * Math.Clamp(5 - 5 * far, 0, 1));
    }

    /// <summary>A circle that is drawn, and lights up a star.</summary>
    static Vector4 Glyph(Vector2 at, float time)
    {
        var angle = (MathF.Atan2(at.X, -at.Y) / MathF.Tau + 1) % 1;
        var circle = angle <= time + 0.126f ? MathF.Exp(-900 * MathF.Pow(at.Length() - 0.85f, 2)) : 0;
        var star = MathF.Cos(MathF.Asin(MathF.Cos(5 * MathF.Atan2(at.Y, at.X) + MathF.PI / 2) * 0.95f) / 2.5f) * 0.5f;
        var line = MathF.Exp(-700 * MathF.Pow(at.Length() - star, 2)) * time;
        return new Vector4(0.8f, 0.95f, 1, Math.Clamp(circle + line, 0, 1));
    }

    /// <summary>Fits to itself on all sides, like the next one.</summary>
    static Vector4 Mist(Vector2 at) => new(1, 1, 1, Math.Clamp(
        0.5f + 0.22f * (Wave(at, 1, 2, 0.3f) + Wave(at, 3, -1, 1.7f) + Wave(at, 2, 3, 4) * Wave(at, -4, 3, 0.9f)), 0, 1));

    /// <summary>Red and green say which way it bends a texture.</summary>
    static Vector4 Flow(Vector2 at) => new(
        0.5f + 0.25f * (Wave(at, 1, 1, 0) + Wave(at, 2, -1, 4)), 0.5f + 0.25f * (Wave(at, -1, 2, 1) + Wave(at, 1, 1, 3)), 0, 1);

    static float Wave(Vector2 at, int across, int up, float phase) =>
        MathF.Sin(MathF.Tau * (at.X * across + at.Y * up) + phase);
}
