/*
 * Computes the weather's pictures point by point from formulas. Rain, Snow and Surfaces yield
 * named pictures, each painted only when asked for; nearly all go through Paint, which hands a
 * formula the place from 0 to 1 and clamps the colour it returns. Bolt instead works in pixels, as
 * it first collects lines and then lights each point by them. Random numbers come from fixed
 * seeds, so every run gives the same pictures.
 */
using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Drops, splashes, flakes and bolts, and what makes wet ground uneven.</summary>
internal static class WeatherArt
{
    const int Bolts = 4;

    public static IEnumerable<(string Name, Picture Picture)> Rain()
    {
        yield return ("drops", Paint(8, 64, static at => new Vector4(
            0.86f, 0.92f, 1, 0.75f * (1 - MathF.Abs(at.X * 2 - 1)) * MathF.Pow(at.Y, 0.6f))));
        yield return ("splash", Paint(32, 32, static at => Ring(at * 2 - Vector2.One)));
        yield return ("wet", Paint(128, 128, static at => Grey(0.55f + 0.9f * Waves(at, 5))));
        yield return ("bolts", Bolt());
    }

    public static IEnumerable<(string Name, Picture Picture)> Snow()
    {
        // As large as fits into the triangle that shows it.
        yield return ("flakes", Paint(16, 16, static at => White(1.4f - Vector2.Distance(at, new(0.5f, 0.69f)) / 0.21f)));
        yield return ("patches", Paint(64, 64, Sprinkle));
    }

    public static IEnumerable<(string Name, Picture Picture)> Surfaces()
    {
        // Two seeds give red and green waves that are independent of each other, swinging around
        // 0.5.
        yield return ("wet_bump", Paint(128, 128, static at => new Vector4(
            0.5f + 0.35f * Waves(at, 1), 0.5f + 0.35f * Waves(at, 3), 1, 1)));
        yield return ("ripples", Paint(128, 128, Ripple));
    }

    /// <summary>Sees its place from 0 to 1, from the top left.</summary>
    static Picture Paint(int width, int height, Func<Vector2, Vector4> paint) => new Picture(width, height)
        .Fill(static _ => -1, point => Vector4.Clamp(paint(point / new Vector2(width, height)), Vector4.Zero, Vector4.One));

    static Vector4 White(float alpha) => new(1, 1, 1, Math.Clamp(alpha, 0, 1));

    static Vector4 Grey(float shade) => new(shade, shade, shade, 1);

    static Vector4 Ring(Vector2 at) =>
        White(0.9f * MathF.Exp(-90 * MathF.Pow(at.Length() - 0.7f, 2)) + 0.5f * MathF.Exp(-60 * at.LengthSquared()));

    /// <summary>Flakes that have just landed, thinner toward the edge.</summary>
    static Vector4 Sprinkle(Vector2 at)
    {
        // Is 1 around the middle and 0 from 0.575 away, which leaves the corners empty.
        var near = Math.Clamp(1.15f - 2 * Vector2.Distance(at, new(0.5f)), 0, 1);
        var (first, _, id) = Noise.Cells(at * 9, 4);
        return White((0.25f + near * (0.55f + 0.45f * id) - first) * 5 * MathF.Min(near * 4, 1));
    }

    /// <summary>Sixteen rings that do not touch: how near the middle is, and which way it lies.</summary>
    static Vector4 Ripple(Vector2 at)
    {
        var cell = new Vector2(MathF.Floor(at.X * 4), MathF.Floor(at.Y * 4));
        // While the noise stays within -1 and 1, the shift is at most 0.15; with the radius of
        // 0.35 that makes half a cell, so no ring crosses into the next.
        var shift = new Vector2(Noise.At(cell * 7.3f + new Vector2(0.5f), 3), Noise.At(cell * 5.1f + new Vector2(0.5f), 8)) * 0.15f;
        var away = at * 4 - cell - new Vector2(0.5f) - shift;
        var far = away.Length() / 0.35f;
        // The lower bound avoids dividing by zero in the middle. For away = (0.175, 0), far is 0.5
        // and side is (1, 0.5).
        var side = away / Math.Max(away.Length(), 0.001f) * 0.5f + new Vector2(0.5f);
        return far < 1 ? new Vector4(1 - far, side.X, side.Y, 1) : new Vector4(0, 0.5f, 0.5f, 1);
    }

    /// <summary>Fits to itself on all sides.</summary>
    static float Waves(Vector2 at, int seed)
    {
        var sum = 0f;
        // Made anew for each point, so that all points see the same twelve waves.
        var random = new Random(seed);
        for (var i = 0; i < 12; i++)
        {
            // Whole numbers from -5 to 5 make each wave end as it began between 0 and 1; a
            // fraction would show a seam.
            var wave = new Vector2(random.Next(-5, 6), random.Next(-5, 6));
            sum += MathF.Sin(MathF.Tau * Vector2.Dot(wave, at) + random.NextSingle() * MathF.Tau);
        }

        return sum / 6;
    }

    /// <summary>Bolts side by side, each from the top down.</summary>
    static Picture Bolt()
    {
        const int width = 64, height = 256;
        var random = new Random(5);
        var lines = new List<(float Breadth, Func<Vector2, float> Distance)>();
        for (var bolt = 0; bolt < Bolts; bolt++)
            Strike(bolt * width, new Vector2((bolt + 0.5f) * width, -1), 1.4f, height);
        return new Picture(width * Bolts, height).Fill(static _ => -1, point =>
        {
            // The brightest line wins, so crossings do not add up. Light is 1 on a line and gone
            // where the squared distance is five times the breadth: about 2.6 pixels for 1.4.
            var light = lines.Max(line => 1.2f * line.Breadth / (line.Breadth + MathF.Pow(Math.Max(line.Distance(point), 0), 2)) - 0.2f);
            return new Vector4(0.75f + 0.25f * light, 0.85f + 0.15f * light, 1, Math.Clamp(light, 0, 1));
        });

        // Adds pieces downward until the end is reached; each goes down by 8 to 19, so the loop
        // must finish. The Random is shared, so one more call changes all that follows.
        void Strike(float left, Vector2 from, float breadth, float end)
        {
            while (from.Y < end)
            {
                var to = from + new Vector2(random.Next(-9, 10), random.Next(8, 20));
                // Keeps 8 pixels from the column's sides, more than the glow reaches, so that
                // neighbours stay apart.
                to.X = Math.Clamp(to.X, left + 8, left + width - 8);
                lines.Add((breadth, Forms.Line(from.X, from.Y, to.X, to.Y, breadth / 2)));
                // A branch starts at 0.5, below the limit of 0.7, and so never branches itself.
                // The trunk can branch only in its first 14 pieces, as it thins by 5 percent each
                // time.
                if (breadth > 0.7f && random.Next(4) == 0)
                    Strike(left, to, 0.5f, Math.Min(end, to.Y + 70));
                (from, breadth) = (to, breadth * 0.95f);
            }
        }
    }
}
