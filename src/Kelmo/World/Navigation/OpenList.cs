namespace Kelmo;

/// <summary>
/// The cells from which a search may go on, cheapest first. The rules of <see cref="BinaryHeap{T}"/>, which decide
/// between equal costs and with that the path, written out for numbers: a search spends most of its time here.
/// </summary>
internal sealed class OpenList
{
    /// <summary>Cost in the upper half, cell in the lower.</summary>
    long[] items = new long[1024];

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Push(int cell, int cost)
    {
        if (Count == items.Length)
            Array.Resize(ref items, 2 * Count);
        var heap = items;
        var place = Count++;
        while (place > 0)
        {
            var parent = (place - 1) >> 1;
            if (cost >= (int)(heap[parent] >> 32))
                break;
            heap[place] = heap[parent];
            place = parent;
        }

        heap[place] = (long)cost << 32 | (uint)cell;
    }

    public int Pop()
    {
        var count = --Count;
        var heap = items;
        var top = (int)heap[0];
        var item = heap[count];
        var place = 0;
        // The cheaper child moves up all the way; the last item, mostly a dear one, then rises from below to its place.
        for (var child = 1; child < count; child = 2 * place + 1)
        {
            if (child + 1 < count)
                child += (int)(heap[child] >> 32) >= (int)(heap[child + 1] >> 32) ? 1 : 0;
            heap[place] = heap[child];
            place = child;
        }

        var cost = (int)(item >> 32);
        while (place > 0 && cost <= (int)(heap[(place - 1) >> 1] >> 32))
        {
            heap[place] = heap[(place - 1) >> 1];
            place = (place - 1) >> 1;
        }

        heap[place] = item;
        return top;
    }
}
