using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// What a box takes from the ground: its borders with the room that a walker needs, rounded outwards.
/// </summary>
internal readonly record struct NavigationBox(PlanRect Borders, float Low, float High)
{
    /// <summary>Half the width of a walker.</summary>
    public const float WalkerRadius = 0.3f;

    /// <summary>Heights are only known so well.</summary>
    const float HeightTolerance = 0.4f;

    const float CellsPerMetre = 10;
    const float Rounding = 0.01f;

    /// <summary>Nothing when the box has no ground below it, or is not made of numbers.</summary>
    public static NavigationBox? Around(Vector3 centre, Vector3 size)
    {
        var half = Vector3.Abs(size) / 2;
        var (low, high) = (centre - half, centre + half);
        return float.IsFinite(low.X + low.Y + low.Z + high.X + high.Y + high.Z) && half.X > 0 && half.Z > 0
            ? new NavigationBox(
                new PlanRect(Down(low.X), Down(low.Z), Up(high.X), Up(high.Z)),
                low.Y - HeightTolerance, high.Y + HeightTolerance)
            : null;

        static float Down(float value) => MathF.Floor((value - WalkerRadius) * CellsPerMetre + Rounding) / CellsPerMetre;

        static float Up(float value) => MathF.Ceiling((value + WalkerRadius) * CellsPerMetre - Rounding) / CellsPerMetre;
    }

    public bool Takes(NavigationPiece piece)
    {
        if (!Borders.Touches(piece.Bounds))
            return false;
        var middle = new Vector2(Borders.Left + Borders.Right, Borders.Top + Borders.Bottom) / 2;
        var height = piece.HeightAt(PlanOutline.Nearest(piece.Corners, middle));
        return height >= Low && height <= High;
    }
}
