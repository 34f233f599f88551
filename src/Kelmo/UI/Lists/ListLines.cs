using System.Runtime.InteropServices;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Where the lines of a virtual list begin, counted from its first edge. Sizes that a script gives are kept until it
/// calls the list again.
/// </summary>
sealed class ListLines(UIVirtualList list)
{
    readonly List<double> starts = [0];
    bool isMeasuring;
    bool isReported;

    public int Length => Math.Max(list.maxPerLine, 1);

    public int Count => list.ItemCount > 0 ? (list.ItemCount - 1) / Length + 1 : 0;

    /// <summary>Without the gap behind the last line.</summary>
    public double Total => Math.Max(StartOf(Count) - Gap, 0);

    bool IsVertical => list.arrangement == UIVirtualListArrangement.Vertical;

    bool AreEqual => !LuaReference.IsSet(list.onGetCellSize);

    double Gap => IsVertical ? list.cellHeightSpace : list.cellWidthSpace;

    double UsualSize => IsVertical ? list.cellHeight : list.cellWidth;

    /// <summary>Asks the script for the size of every line.</summary>
    public void Measure()
    {
        if (isMeasuring || AreEqual)
            return;
        isMeasuring = true;
        CollectionsMarshal.SetCount(starts, 1);
        try
        {
            while (starts.Count <= Count)
                starts.Add(starts[^1] + Step(Ask((starts.Count - 1) * Length)));
        }
        finally
        {
            // After an error the list is still one that can be scrolled.
            while (starts.Count <= Count)
                starts.Add(starts[^1] + Step(UsualSize));
            isMeasuring = false;
        }
    }

    /// <summary>Of the line behind the last one, too: there the list ends.</summary>
    public double StartOf(int line)
    {
        line = Math.Clamp(line, 0, Count);
        if (AreEqual)
            return line * Step(UsualSize);
        if (starts.Count <= Count)
            Measure();
        return starts[Math.Min(line, starts.Count - 1)];
    }

    /// <summary>The line at a distance, and how much of it has been passed: 2.5 is the middle of the third.</summary>
    public double At(double distance)
    {
        if (distance <= 0)
            return 0;
        int first = 0, last = Count;
        while (first < last)
        {
            var middle = (first + last) / 2;
            if (StartOf(middle + 1) > distance)
                last = middle;
            else
                first = middle + 1;
        }

        return first < Count ? first + (distance - StartOf(first)) / (StartOf(first + 1) - StartOf(first)) : first;
    }

    double Ask(int item)
    {
        using var call = new LuaCall(list.onGetCellSize!);
        LuaStackOps.PushNumber(call.L, item);
        call.Run(2);
        var place = call.First + (IsVertical ? 1 : 0);
        var size = LuaStackOps.ToNumber(call.L, place);
        if (double.IsFinite(size) && size >= 0 && LuaStackOps.TypeAt(call.L, place) is LuaType.Number or LuaType.String)
            return size;
        if (!isReported)
            ClientLog.Warning("{0} got no size for item {1} and takes the usual one", list.Name, item);
        isReported = true;
        return UsualSize;
    }

    /// <summary>Lines never run backwards, whatever sizes they are given.</summary>
    double Step(double size) => size + Gap is > 0 and < float.MaxValue and var step ? step : 0;
}
