using System.Numerics;

namespace Kelmo;

/// <summary>
/// Waves on a square of cells, which drive each other. One thread takes the steps; others may set the place and read the
/// pixels while they hold the gate.
/// </summary>
sealed class RippleField
{
    /// <summary>How strongly heights are shown.</summary>
    const float Amplitude = 10;

    /// <summary>In cells; beyond, places are no longer exact.</summary>
    const float Farthest = 1e7f;

    readonly int side;
    readonly float keep;
    float[] heights, velocities, spare;

    /// <summary>Cells that the field has gone along with its object.</summary>
    (int X, int Y) shifted;

    /// <param name="keep">The part of a wave that is left after each step.</param>
    public RippleField(int side, float keep)
    {
        (this.side, this.keep) = (side, keep);
        (heights, velocities, spare) = (new float[side * side], new float[side * side], new float[side * side]);
        Pixels = new byte[side * side * 4];
        for (var alpha = 3; alpha < Pixels.Length; alpha += 4)
            Pixels[alpha] = byte.MaxValue;
    }

    public Lock Gate { get; } = new();

    /// <summary>Heights in red and depths in green.</summary>
    public byte[] Pixels { get; }

    /// <summary>The pixels have changed since somebody took this back.</summary>
    public bool HasNews { get; set; } = true;

    /// <summary>Of the field in the world, in cells. Waves stay where they are while it goes on.</summary>
    public Vector2 Place { get; set; }

    public int Side => side;

    /// <summary>Row by row.</summary>
    public float[] Heights => heights;

    /// <summary>For each cell, how much of the waves it lets through.</summary>
    public float[]? CutOut { get; init; }

    /// <param name="isSmooth">Shows neighbours mixed along the rows, which leaves out the edge.</param>
    public void Step(float speed, bool isSmooth)
    {
        Vector2 place;
        lock (Gate)
            place = Place;
        MoveTo(place);
        Drive(speed);
        lock (Gate)
        {
            Paint(isSmooth ? 2 : 0);
            HasNews = true;
        }
    }

    static byte ToByte(float height) => (byte)(Math.Clamp(height * Amplitude, 0, 1) * byte.MaxValue);

    void MoveTo(Vector2 place)
    {
        if (!(place.Length() < Farthest))
            return;
        var (x, y) = ((int)(place.X - shifted.X), (int)(place.Y - shifted.Y));
        if (x == 0 && y == 0)
            return;
        shifted = (shifted.X + x, shifted.Y + y);
        Shift(ref heights, x, y);
        Shift(ref velocities, x, y);
    }

    void Drive(float speed)
    {
        for (var row = 1; row < side - 1; row++)
        {
            for (var cell = row * side + 1; cell < (row + 1) * side - 1; cell++)
            {
                var around = heights[cell - 1] + heights[cell + 1] + heights[cell - side] + heights[cell + side];
                velocities[cell] += around * 0.25f - heights[cell];
            }
        }

        for (var cell = 0; cell < heights.Length; cell++)
        {
            heights[cell] = (heights[cell] + speed * velocities[cell]) * keep * (CutOut?[cell] ?? 1);
            velocities[cell] *= keep;
        }
    }

    /// <param name="margin">Cells at the edge that have no neighbours to be mixed with.</param>
    void Paint(int margin)
    {
        for (var row = margin; row < side - margin; row++)
        {
            for (var cell = row * side + margin; cell < (row + 1) * side - margin; cell++)
            {
                var height = margin > 0 ? Smooth(cell) : heights[cell];
                Pixels[cell * 4] = ToByte(height);
                Pixels[cell * 4 + 1] = ToByte(-height);
            }
        }
    }

    float Smooth(int cell) => (0.2f * (heights[cell - 2] + heights[cell + 2])
        + 0.4f * (heights[cell - 1] + heights[cell + 1]) + 0.6f * heights[cell]) / 1.6f;

    /// <summary>What comes in over the edge is still.</summary>
    void Shift(ref float[] values, int x, int y)
    {
        (values, spare) = (spare, values);
        Array.Clear(values);
        for (var row = Math.Max(1, 1 - y); row < Math.Min(side - 1, side - 1 - y); row++)
            for (var column = Math.Max(1, 1 - x); column < Math.Min(side - 1, side - 1 - x); column++)
                values[row * side + column] = spare[(row + y) * side + column + x];
    }
}
