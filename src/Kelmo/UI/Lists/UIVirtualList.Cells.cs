/*
 * Gives the items around the visible lines their cells and reuses cells as that window moves.
 * Refresh recycles cells outside the window, creates missing ones at once or one a frame, places
 * them and has the script fill the stale ones. The cells in use are in cells, those waiting in
 * spare, and a cell counts only while its List is this list. Because a script may change the books
 * during a call, Refresh, FillStale and RemoveBeyondEnd search afresh after each cell instead of
 * enumerating.
 */
using System.Collections;
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// Which items have cells. The books are right before a script is told anything, so it may change them again.
public partial class UIVirtualList
{
    readonly List<UIVirtualLisItem> cells = [];
    readonly Queue<UIVirtualLisItem> spare = [];
    bool isCreating;

    internal void TellClick(UIVirtualLisItem cell)
    {
        if (!LuaReference.IsSet(onClickItem))
            return;
        // Read before the call, since the script may recycle this cell and so set its Index to -1.
        // The finally block remembers the click even when the script fails.
        var (index, clicked, before) = (cell.Index, cell.SceneObject, pre_click_go.OrNull());
        try
        {
            onClickItem!.Call(index, clicked, before == null ? -1 : pre_click_index, before);
        }
        finally
        {
            (pre_click_go, pre_click_index) = (clicked, index);
        }
    }

    /// <summary>Objects go with the end of the frame, and are out of sight before.</summary>
    static void End(SceneObject target)
    {
        if (target.FindComponent<UIVirtualLisItem>() is { } cell)
            cell.List = null;
        target.SetActive(false);
        Destroy(target);
    }

    /// <summary>False once the cell's end has been decided. An ended list equals none, so the references count.</summary>
    bool Holds(UIVirtualLisItem cell) => ReferenceEquals(cell.List, this);

    /// <summary>Gives every item in the window a cell, and takes the others away.</summary>
    void Refresh()
    {
        if (!IsReady)
            return;
        // Has to come first: firstLine is computed from the line starts, and the window from
        // firstLine.
        CatchUpLayout();
        (firstLine, cellsPlace) = (FindFirstLine(), content!.AnchoredPosition);
        while (FindOutside() is { } cell)
        {
            // The cell leaves the list before Recycle runs a script, so a nested Refresh cannot
            // recycle it twice.
            cells.Remove(cell);
            if (Holds(cell))
                Recycle(cell);
        }

        // One routine at a time is enough, because it searches the current window again after each
        // frame.
        if (!isUseCoroutineForInit)
            CreateMissing();
        else if (!isCreating && FindMissing() >= 0)
            ClientRoutines.Start(CreateOneByOne());
        Place();
        FillStale();
    }

    void CreateMissing()
    {
        // Create fails when there is no prefab. Without that exit the same index would be found
        // missing forever.
        for (var index = FindMissing(); index >= 0 && Create(index);)
            index = FindMissing();
    }

    IEnumerator CreateOneByOne()
    {
        isCreating = true;
        try
        {
            for (var index = FindMissing(); index >= 0 && Create(index);)
            {
                isCoroutineCreatingItems = true;
                FillStale();
                yield return null;
                // The list may have ended or lost its content during the wait; -1 then ends the
                // loop.
                index = this != null && IsReady ? FindMissing() : -1;
            }
        }
        finally
        {
            isCreating = isCoroutineCreatingItems = false;
        }
    }

    (int Start, int End) Window()
    {
        var count = (long)displayLine + cacheLine;
        var end = IsUpward ? (long)MathF.Ceiling(firstLine) + cacheLine : (long)firstLine + count;
        return (Item(end - count), Item(end));

        int Item(long line) => (int)Math.Clamp(line * lines.Length, 0, ItemCount);
    }

    UIVirtualLisItem? Find(int index)
    {
        foreach (var cell in cells)
            if (cell.Index == index && Holds(cell))
                return cell;
        return null;
    }

    /// <summary>
    /// Also finds cells whose end has been decided, which Refresh then drops without recycling.
    /// </summary>
    UIVirtualLisItem? FindOutside()
    {
        var (start, end) = Window();
        for (var i = cells.Count - 1; i >= 0; i--)
            if (cells[i].Index < start || cells[i].Index >= end || !Holds(cells[i]))
                return cells[i];
        return null;
    }

    int FindMissing()
    {
        var (start, end) = Window();
        for (var index = start; index < end; index++)
            if (Find(index) == null)
                return index;
        return -1;
    }

    void MarkStale(int from)
    {
        foreach (var cell in cells)
            cell.IsStale |= cell.Index >= from;
    }

    /// <summary>
    /// Show marks each moved cell stale too, so it is filled again under its new index.
    /// </summary>
    void Renumber(int from, int by)
    {
        foreach (var cell in cells)
            if (cell.Index >= from)
                cell.Show(cell.Index + by);
    }

    void Settle(bool refresh)
    {
        if (refresh)
        {
            Refresh();
            return;
        }

        Place();
        FillStale();
    }

    bool Create(int index)
    {
        var cell = TakeSpare().OrNull() ?? Copy();
        if (cell == null)
            return false;
        cell.Show(index);
        cells.Add(cell);
        Place(cell);
        return true;
    }

    UIVirtualLisItem? TakeSpare()
    {
        // A waiting cell may have been ended since it was queued; such cells are dropped here.
        while (spare.TryDequeue(out var cell))
            if (Holds(cell))
                return cell;
        return null;
    }

    UIVirtualLisItem? Copy()
    {
        if (goItemPrefab == null)
        {
            ClientLog.Error("The list {0} has no cell to copy", Name);
            return null;
        }

        var copy = (SceneObject)Copy(goItemPrefab, content);
        copy.Layer = content!.SceneObject.Layer;
        var cell = copy.AddComponent<UIVirtualLisItem>();
        cell.List = this;
        if (LuaReference.IsSet(onClickItem) && copy.FindComponent<Graphic>() == null)
            copy.AddComponent<UILib.EmptyGraphic>();
        return cell;
    }

    /// <summary>In the order of the items, or against it.</summary>
    void FillStale(bool fromLast = false)
    {
        while (FindStale(fromLast) is { } cell)
        {
            // Cleared before the call, so a failing script does not get the same cell again and
            // again, while one that marks it stale anew does.
            cell.IsStale = false;
            if (!LuaReference.IsSet(onInitializeItem))
                continue;
            cell.SceneObject.SetActive(true);
            onInitializeItem.Run(cell.SceneObject, cell.Index);
        }
    }

    UIVirtualLisItem? FindStale(bool fromLast)
    {
        UIVirtualLisItem? next = null;
        // The comparison with fromLast flips the order: of indexes 3 and 5, false picks 3 and true
        // picks 5.
        foreach (var cell in cells)
            if (cell.IsStale && Holds(cell) && (next == null || cell.Index < next.Index != fromLast))
                next = cell;
        return next;
    }

    void RemoveBeyondEnd()
    {
        while (cells.Where(cell => cell.Index >= ItemCount).MaxBy(static cell => cell.Index) is { } cell)
        {
            // With cells for items 0 to 5 and four items left, 6 <= 5 is false and the cell is
            // destroyed. With six cells for items 10 to 15, 6 <= 15 holds and it is kept as spare.
            var isSpared = cells.Count <= cell.Index;
            cells.Remove(cell);
            Remove(cell, isSpared);
        }
    }

    /// <summary>A cell that is needed no more stays for others, unless every item has one.</summary>
    void Remove(UIVirtualLisItem cell, bool isSpared)
    {
        if (!Holds(cell))
            return;
        if (isSpared)
        {
            Recycle(cell);
            return;
        }

        try
        {
            onDestroyCellCallback.Run(cell.SceneObject, cell.Index);
        }
        finally
        {
            End(cell.SceneObject);
        }
    }

    void Recycle(UIVirtualLisItem cell)
    {
        // Leave resets the index, but the script is to hear the old one. The cell is queued only
        // after the call, so nothing can reuse it meanwhile, and only if the script has not ended
        // it.
        var index = cell.Index;
        cell.Leave();
        try
        {
            onDisposeItem.Run(cell.SceneObject, index);
        }
        finally
        {
            if (Holds(cell))
                spare.Enqueue(cell);
        }
    }

    void Place()
    {
        foreach (var cell in cells)
            if (Holds(cell))
                Place(cell);
    }

    void Place(UIVirtualLisItem cell)
    {
        var place = PlaceOf(cell.Index);
        if (lineInterval != 0 || lineOffset != 0)
            place.X += LeanOf(cell.Index);
        if (cell.Transform.LocalPosition != place)
            cell.Transform.LocalPosition = place;
    }

    float LeanOf(int index)
    {
        var (line, column) = Math.DivRem(index, lines.Length);
        var distance = line - firstLine;
        var lean = lineInterval * distance * lineIntervalFactor * column;
        return displayLine > 1 ? lean + (displayLine - distance) * lineOffset / (displayLine - 1) : lean;
    }

    Vector3 PlaceOf(int index)
    {
        // Y is negative because lines run down from the upper left corner. In a vertical, downward
        // list with three 200 by 200 cells a line and no gaps, item 7 lies at (200, -400).
        var (line, column) = Math.DivRem(index, lines.Length);
        var along = (float)DistanceOf(line);
        return IsVertical
            ? new Vector3((cellWidth + cellWidthSpace) * column, -along, 0)
            : new Vector3(along, -(cellHeight + cellHeightSpace) * column, 0);
    }
}
