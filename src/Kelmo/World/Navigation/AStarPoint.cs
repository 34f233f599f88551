/*
 * Holds the two indices of a cell as a value; the operators and the object overload both end in
 * the typed Equals. Nothing checks the indices against a grid: CellGrid.CellOf gives -1 for NaN.
 */
namespace Kelmo;

/// <summary>A cell of the navigation grid.</summary>
public struct AStarPoint(int x, int y) : IEquatable<AStarPoint>
{
    public int x = x;
    public int y = y;

    public readonly bool Equals(AStarPoint other) => x == other.x && y == other.y;

    public override readonly bool Equals(object? other) => other is AStarPoint point && Equals(point);

    public override readonly int GetHashCode() => HashCode.Combine(x, y);

    public override readonly string ToString() => $"({x}, {y})";

    public static bool operator ==(AStarPoint left, AStarPoint right) => left.Equals(right);

    public static bool operator !=(AStarPoint left, AStarPoint right) => !left.Equals(right);
}
