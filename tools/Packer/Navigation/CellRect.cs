namespace Kelmo.Packer;

/// <summary>
/// Cells of the ground, a tenth of a metre wide: from the first column and row up to the last ones, left out.
/// </summary>
internal readonly record struct CellRect(int Left, int Top, int Right, int Bottom)
{
    public const int PerMetre = 10;

    public int Width => Right - Left;

    public int Depth => Bottom - Top;

    /// <summary>
    /// Where a line between cells lies. Everybody divides alike, so that equal lines are equal numbers.
    /// </summary>
    public static float Line(int cell) => (float)cell / PerMetre;

    public static float Middle(int cell) => (cell + 0.5f) / PerMetre;
}
