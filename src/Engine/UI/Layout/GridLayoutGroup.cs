/*
 * Places children line by line in cells of one size, with the number of columns or rows either
 * fixed or taken from the room there is. The horizontal input asks for a width from the number of
 * columns. Without a constraint the vertical input counts rows from the current width, so the
 * width has to be set before it runs. SetLayoutHorizontal only corrects the children's widths, and
 * SetLayoutVertical then places them on both axes.
 */
using System.Numerics;

namespace Kelmo.Engine;

public enum GridCorner
{
    UpperLeft = 0,
    UpperRight = 1,
    LowerLeft = 2,
    LowerRight = 3,
}

public enum GridConstraint
{
    Flexible = 0,
    Columns = 1,
    Rows = 2,
}

/// <summary>Children in cells of one size.</summary>
public class GridLayoutGroup : LayoutGroup
{
    [Stored("StartCorner")]
    GridCorner startCorner;

    [Stored("StartAxis")]
    UiAxis startAxis;

    [Stored("CellSize")]
    Vector2 cellSize = new(100);

    [Stored("Spacing")]
    Vector2 spacing;

    [Stored("Constraint")]
    GridConstraint constraint;

    [Stored("ConstraintCount")]
    int constraintCount = 2;

    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        int fewest, preferred;
        switch (constraint)
        {
            case GridConstraint.Columns:
                fewest = preferred = constraintCount;
                break;
            case GridConstraint.Rows:
                fewest = preferred = Lines(Children.Count, constraintCount);
                break;
            default:
                fewest = 1;
                // Aims at a block about as many cells wide as high: 10 children prefer 4 columns.
                preferred = (int)MathF.Ceiling(MathF.Sqrt(Children.Count));
                break;
        }

        SetSizes(
            UiAxis.Horizontal,
            new LayoutSize(Extent(UiAxis.Horizontal, fewest), Extent(UiAxis.Horizontal, preferred), -1));
    }

    public override void CalculateInputVertical()
    {
        var rows = constraint switch
        {
            GridConstraint.Columns => Lines(Children.Count, constraintCount),
            GridConstraint.Rows => constraintCount,
            _ => Lines(Children.Count, CellsThatFit(UiAxis.Horizontal)),
        };
        var height = Extent(UiAxis.Vertical, rows);
        SetSizes(UiAxis.Vertical, new LayoutSize(height, height, -1));
    }

    /// <summary>Only the widths, for heights that depend on them.</summary>
    public override void SetLayoutHorizontal()
    {
        // Passes the child's present left edge, measured from the group's left edge, so that only
        // the width changes here.
        foreach (var child in Children)
            if (child.Size.X != cellSize.X)
                SetChild(child, UiAxis.Horizontal, child.LocalPosition.X + child.Rect.X - Rect.Rect.X, cellSize.X);
    }

    /// <summary>Places both axes: the number of rows is known only now.</summary>
    public override void SetLayoutVertical()
    {
        var count = Children.Count;
        int columns, rows;
        switch (constraint)
        {
            case GridConstraint.Columns:
                columns = constraintCount;
                rows = Lines(count, columns);
                break;
            case GridConstraint.Rows:
                rows = constraintCount;
                columns = Lines(count, rows);
                break;
            default:
                columns = CellsThatFit(UiAxis.Horizontal);
                rows = CellsThatFit(UiAxis.Vertical);
                break;
        }

        var runsDown = startAxis == UiAxis.Vertical;
        // Never below 1, as it is a divisor further down.
        var cellsInLine = Math.Max(runsDown ? rows : columns, 1);
        // Limits the block that gets aligned to the lines available. Children beyond it are still
        // placed, in further lines.
        var linesUsed = Math.Clamp(Lines(count, cellsInLine), 1, Math.Max(runsDown ? columns : rows, 1));
        var usedInLine = Math.Clamp(count, 1, cellsInLine);
        var used = runsDown ? new Vector2(linesUsed, usedInLine) : new Vector2(usedInLine, linesUsed);
        // The last cell has no gap after it: 3 cells of 100 with spacing 10 take 3 * 110 - 10 =
        // 320.
        var block = used * (cellSize + spacing) - spacing;
        var start = new Vector2(StartOf(UiAxis.Horizontal, block.X), StartOf(UiAxis.Vertical, block.Y));
        for (var i = 0; i < count; i++)
        {
            var (line, inLine) = (i / cellsInLine, i % cellsInLine);
            var cell = runsDown ? new Vector2(line, inLine) : new Vector2(inLine, line);
            // Mirrors within the used cells, not within all that would fit: with 3 used columns,
            // column 0 becomes 2.
            if (startCorner is GridCorner.UpperRight or GridCorner.LowerRight)
                cell.X = used.X - 1 - cell.X;
            if (startCorner is GridCorner.LowerLeft or GridCorner.LowerRight)
                cell.Y = used.Y - 1 - cell.Y;
            var place = start + cell * (cellSize + spacing);
            SetChild(Children[i], UiAxis.Horizontal, place.X, cellSize.X);
            SetChild(Children[i], UiAxis.Vertical, place.Y, cellSize.Y);
        }
    }

    public GridCorner StartCorner
    {
        get => startCorner;
        set => Store(ref startCorner, value);
    }

    public UiAxis StartAxis
    {
        get => startAxis;
        set => Store(ref startAxis, value);
    }

    public Vector2 CellSize
    {
        get => cellSize;
        set => Store(ref cellSize, value);
    }

    public Vector2 Spacing
    {
        get => spacing;
        set => Store(ref spacing, value);
    }

    public GridConstraint Constraint
    {
        get => constraint;
        set => Store(ref constraint, value);
    }

    public int ConstraintCount
    {
        get => constraintCount;
        set => Store(ref constraintCount, Math.Max(value, 1));
    }

    private protected override bool SetsSize(UiAxis axis) => true;

    /// <summary>
    /// Rounds up, so 7 children at 3 in a line need (7 + 2) / 3 = 3 lines. No children need none.
    /// </summary>
    static int Lines(int count, int cellsInLine) => (count + cellsInLine - 1) / Math.Max(cellsInLine, 1);

    /// <summary>
    /// Padding of 20 and 3 cells of 100 with spacing 10 come to 20 + 330 - 10 = 340.
    /// </summary>
    float Extent(UiAxis axis, int cells) =>
        PaddingAlong(axis) + (cellSize[(int)axis] + spacing[(int)axis]) * cells - spacing[(int)axis];

    int CellsThatFit(UiAxis axis)
    {
        var i = (int)axis;
        var step = cellSize[i] + spacing[i];
        // Cells that take no room would all fit, so everything goes in one line. Half the largest
        // number leaves space for the sum in Lines, which would otherwise overflow.
        if (step <= 0)
            return int.MaxValue / 2;
        // One gap is added because the last cell needs none: a room of 320 with cells of 100 and
        // spacing 10 gives 330 / 110 = 3. The small extra keeps a rounding error from losing a
        // cell that just fits.
        var room = Rect.Size[i] - PaddingAlong(axis) + spacing[i] + 0.001f;
        // At least one cell, even when the room is too narrow for it.
        return Math.Clamp(Maths.ToInt32(room / step), 1, int.MaxValue / 2);
    }
}
