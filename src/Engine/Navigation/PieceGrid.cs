/*
 * Sorts pieces into square cells once, then answers Collect by looking through the cells under a
 * rectangle. The lists of all cells lie one after another in entries, and starts says where each
 * begins. Each query stamps the pieces it returns with its own number, so one grid must not be
 * asked by two threads at once.
 */
namespace Kelmo.Engine;

/// <summary>Finds the pieces around a place: each cell lists those whose bounds touch it.</summary>
internal sealed class PieceGrid
{
    const float CellSize = 4;
    const int MostCells = 1024;

    /// <summary>Cells grow until no more are needed: on large land with much in the way, and where it is damaged.</summary>
    const int MostEntries = 1 << 22;

    readonly NavigationPiece[] pieces;
    readonly PlanRect bounds;
    readonly float cellSize;
    readonly int columns;
    readonly int rows;
    readonly int[] starts;
    readonly int[] entries;
    readonly int[] visits;
    int visit;

    public PieceGrid(NavigationPiece[] pieces)
    {
        this.pieces = pieces;
        visits = new int[pieces.Length];
        if (pieces.Length > 0)
            bounds = new PlanRect(
                pieces.Min(static piece => piece.Bounds.Left), pieces.Min(static piece => piece.Bounds.Top),
                pieces.Max(static piece => piece.Bounds.Right), pieces.Max(static piece => piece.Bounds.Bottom));
        var (width, depth) = (bounds.Right - bounds.Left, bounds.Bottom - bounds.Top);
        // Halved because the loop doubles it before first use. A ground 100 wide gets cells of 4
        // and 26 columns; one 8192 wide gets cells of 8.
        cellSize = Math.Max(CellSize, Math.Max(width, depth) / MostCells) / 2;
        do
        {
            cellSize *= 2;
            (columns, rows) = ((int)(width / cellSize) + 1, (int)(depth / cellSize) + 1);
        }
        while (columns * rows > 1 && pieces.Sum(CountCells) > MostEntries);

        var cells = new List<int>[columns * rows];
        for (var i = 0; i < pieces.Length; i++)
        {
            var (left, top, right, bottom) = CellsOf(pieces[i].Bounds);
            for (var row = top; row <= bottom; row++)
                for (var column = left; column <= right; column++)
                    (cells[row * columns + column] ??= []).Add(i);
        }

        starts = new int[cells.Length + 1];
        // Cells with 2, 0 and 3 pieces give starts 0, 2, 2, 5; the extra last element lets the
        // final cell find its end.
        for (var i = 0; i < cells.Length; i++)
            starts[i + 1] = starts[i] + (cells[i]?.Count ?? 0);
        entries = [.. cells.SelectMany(static cell => cell ?? [])];
    }

    /// <summary>Adds the numbers of all pieces whose bounds touch the rectangle, each once.</summary>
    public void Collect(in PlanRect rect, List<int> into)
    {
        // Cell clamps to the border, so a distant rectangle would search border cells in vain.
        if (!rect.Touches(bounds))
            return;
        visit++;
        var (left, top, right, bottom) = CellsOf(rect);
        for (var row = top; row <= bottom; row++)
        {
            for (var column = left; column <= right; column++)
            {
                var cell = row * columns + column;
                foreach (var piece in entries.AsSpan(starts[cell], starts[cell + 1] - starts[cell]))
                {
                    // A piece in several cells is met again, and the stamp skips it without any
                    // clearing between queries. Sharing a cell does not mean touching, hence the
                    // second test. The caller empties the list beforehand if it wants only new
                    // results.
                    if (visits[piece] == visit || !pieces[piece].Bounds.Touches(rect))
                        continue;
                    visits[piece] = visit;
                    into.Add(piece);
                }
            }
        }
    }

    long CountCells(NavigationPiece piece)
    {
        var (left, top, right, bottom) = CellsOf(piece.Bounds);
        // Counted as long, because the sum over many large pieces can exceed an int.
        return (right - left + 1L) * (bottom - top + 1);
    }

    (int Left, int Top, int Right, int Bottom) CellsOf(in PlanRect rect) => (
        Cell(rect.Left - bounds.Left, columns), Cell(rect.Top - bounds.Top, rows),
        Cell(rect.Right - bounds.Left, columns), Cell(rect.Bottom - bounds.Top, rows));

    int Cell(float distance, int count) => (int)Math.Clamp(distance / cellSize, 0, count - 1);
}
