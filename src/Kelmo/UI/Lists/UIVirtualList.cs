using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Shows any number of items with no more cells than fit into its window. Scripts own the items and fill the cells.
/// They may call the list, and fail, from within everything that it tells them.
/// </summary>
public partial class UIVirtualList : ScriptComponent
{
    /// <summary>Gets cell and index.</summary>
    public LuaFunctionRef? onInitializeItem;

    /// <summary>Gets the cell that is no longer needed and the index that it had.</summary>
    public LuaFunctionRef? onDisposeItem;

    /// <summary>Gets index and cell, then those of the click before: -1 and nil when there is none.</summary>
    public LuaFunctionRef? onClickItem;

    /// <summary>Gets the index of a line's first item and gives width and height.</summary>
    public LuaFunctionRef? onGetCellSize;

    /// <summary>Gets the place of the content.</summary>
    public LuaFunctionRef? onMoveCallback;

    /// <summary>Gets the nearest line.</summary>
    public LuaFunctionRef? onMoveEndCallback;

    public LuaFunctionRef? onResetCellCallback;

    /// <summary>Gets cell and index.</summary>
    public LuaFunctionRef? onDestroyCellCallback;

    /// <summary>Whether the list follows its scroll view.</summary>
    public bool isUpdate = true;

    /// <summary>Missing cells are made one a frame.</summary>
    public bool isUseCoroutineForInit;

    public bool isCoroutineCreatingItems;

    /// <summary>A fling ends at the edge of a line.</summary>
    public bool autoDock;

    public float autoDockDuration = 0.05f;

    /// <summary>The first line lies at the bottom.</summary>
    public bool isVerticalUp;

    /// <summary>How far the lines lean over, from the last visible one to the first.</summary>
    public float lineOffset;

    /// <summary>How far the cells of a line part, times its distance from the first visible one.</summary>
    public float lineInterval;

    public float lineIntervalFactor;
    public UIVirtualListArrangement arrangement;
    public int maxPerLine = 1;

    /// <summary>Lines that fit into the window.</summary>
    public int displayLine = -1;

    public float cellWidth = 200;
    public float cellHeight = 200;
    public float cellWidthSpace;
    public float cellHeightSpace;

    /// <summary>Lines that have cells beyond those.</summary>
    public int cacheLine = 1;

    public UILib.ScrollRect? scrollRect;

    /// <summary>Parent of the cells. Its pivot and theirs are the upper left corner.</summary>
    public UiRect? content;

    public SceneObject? goItemPrefab;

    /// <summary>The cell that was clicked last.</summary>
    public SceneObject? pre_click_go;

    public int pre_click_index;
    public OnBoolDelegate? onMoveToMinPos;
    public OnBoolDelegate? onMoveToMaxPos;

    /// <summary>For scripts alone.</summary>
    public OnViodDelegate? onMoveEnd;

    readonly ListLines lines;
    bool isLayoutOld;

    public UIVirtualList()
    {
        lines = new ListLines(this);
        scrollListener = _ => FollowScrollView();
    }

    public delegate void OnViodDelegate();

    public delegate void OnBoolDelegate(bool isThere);

    internal int ItemCount { get; private set; }

    bool IsVertical => arrangement == UIVirtualListArrangement.Vertical;

    bool IsUpward => IsVertical && isVerticalUp;

    public void DestroyChildren(Transform parent)
    {
        for (var i = parent.ChildCount - 1; i >= 0; i--)
            End(parent.GetChild(i).SceneObject);
    }

    /// <summary>Ends all cells without telling anybody.</summary>
    public void Clear()
    {
        (ItemCount, cellsPlace) = (0, null);
        StopMove();
        cells.Clear();
        spare.Clear();
        scrollRect.OrNull()?.ValueChanged?.RemoveListener(scrollListener);
        if (content == null)
            return;
        content.AnchoredPosition = Vector2.Zero;
        DestroyChildren(content);
    }

    public void Init(int count)
    {
        if (scrollRect == null || content == null || goItemPrefab == null)
        {
            ClientLog.Error(
                "The list {0} lacks something: scroll view {1}, content {2}, cell {3}", Name, scrollRect, content,
                goItemPrefab);
            return;
        }

        (scrollRect.Horizontal, scrollRect.Vertical) = (!IsVertical, IsVertical);
        if (count < 0)
            return;
        Clear();
        ItemCount = count;
        if (isUpdate)
            scrollRect.ValueChanged?.AddListener(scrollListener);
        MeasureContent();
        if (IsUpward)
            Scrolled = MostScrolled;
        Refresh();
        if (reportsEdges)
            onMoveToMinPos?.Invoke(true);
    }

    /// <summary>Fills every cell again.</summary>
    public void ResetItemCount(int count)
    {
        if (count < 0 || !IsReady)
            return;
        onResetCellCallback.Run();
        ItemCount = count;
        MeasureContent();
        if (Scrolled > MostScrolled)
            Scrolled = MostScrolled;
        RemoveBeyondEnd();
        MarkStale(0);
        Refresh();
    }

    /// <summary>Sizes have changed: the next call or move lays the list out again.</summary>
    public void MarkLayoutDirty() => isLayoutOld = true;

    public void OnScrollChanged(Vector2 position)
    {
        lines.Measure();
        Follow(tellsPlace: true);
    }

    public void RefreshItem(int index)
    {
        if (Find(index) is { } cell)
            cell.IsStale = true;
        MeasureContent();
        Refresh();
    }

    public void RefreshAll()
    {
        MarkStale(0);
        MeasureContent();
        Refresh();
    }

    public void MoveToIndex(int index, bool immediate = false)
    {
        if (!IsReady || isMoving)
            return;
        lines.Measure();
        jumpLine = Math.Clamp(index, 0, Math.Max(ItemCount - 1, 0)) / lines.Length;
        MoveTo(DistanceOf(jumpLine), immediate, JumpSeconds);
    }

    public void UpdateCellPositions()
    {
        lines.Measure();
        Place();
    }

    /// <param name="refresh">Otherwise the place of the new item stays empty until the next refresh.</param>
    public void InsertItem(int index, bool refresh = true)
    {
        if (index < 0 || index > ItemCount || !IsReady)
            return;
        // Cells move on with their items when the end is in sight; further up each one takes the item before.
        if (cells.Exists(cell => cell.Index >= ItemCount - 1))
            Renumber(index, 1);
        else
            MarkStale(index);
        ItemCount++;
        MeasureContent();
        Settle(refresh);
    }

    public void RemoveItem(int index, bool refresh = true)
    {
        if (index < 0 || index >= ItemCount || !IsReady)
            return;
        var cell = Find(index);
        var isSpared = cells.Count < ItemCount;
        cells.Remove(cell!);
        Renumber(index + 1, -1);
        ItemCount--;
        MeasureContent();
        Place();
        try
        {
            FillStale(fromLast: true);
        }
        finally
        {
            if (cell != null)
                Remove(cell, isSpared);
        }

        Settle(refresh);
    }

    /// <summary>In the space of the content.</summary>
    public Vector3 GetCellPosition(int index)
    {
        lines.Measure();
        return PlaceOf(index);
    }

    /// <summary>From now on scripts hear when the list reaches its ends.</summary>
    public void EnableEdgeNotify() => reportsEdges = true;

    /// <summary>Brings a list that grows upwards to its first line.</summary>
    public void UpdateViewBounds()
    {
        if (!IsUpward || !IsReady)
            return;
        Scrolled = MostScrolled;
        Follow(tellsPlace: true);
    }

    public void PageLeft() => Step((int)MathF.Ceiling(firstLine - StepTolerance) - 1);

    public void PageRight() => Step((int)MathF.Floor(firstLine + StepTolerance) + 1);

    protected override void OnEnded()
    {
        StopMove();
        scrollRect.OrNull()?.ValueChanged?.RemoveListener(scrollListener);
        (scrollRect, content, goItemPrefab, pre_click_go) = (null, null, null, null);
        cells.Clear();
        spare.Clear();
        ScriptCalls.Release(
            onInitializeItem, onDisposeItem, onClickItem, onGetCellSize, onMoveCallback, onMoveEndCallback,
            onResetCellCallback, onDestroyCellCallback);
    }
}
