namespace Kelmo;

/// <summary>
/// What a search knows of a cell, in eight bytes: a large map has a million of them. The search's number tells nodes that
/// are left from an earlier one.
/// </summary>
internal struct CellNode(int search)
{
    public const int LastSearch = int.MaxValue >> SearchShift;

    const int SearchShift = 5;
    const int ClosedBit = 16;
    const int DirectionMask = 15;

    int state = search << SearchShift | (int)PathDirection.None;

    /// <summary>From the start; 0 until the cell is reached.</summary>
    public int Cost { get; private set; }

    public readonly bool IsClosed => (state & ClosedBit) != 0;

    public readonly PathDirection Direction => (PathDirection)(state & DirectionMask);

    public readonly bool BelongsTo(int search) => state >> SearchShift == search;

    public void Close() => state |= ClosedBit;

    public void Reach(int cost, PathDirection direction)
    {
        Cost = cost;
        state = state & ~DirectionMask | (int)direction;
    }
}
