/*
 * Keeps a heap with four children to a node, plus one item, first, outside it. Add may push the
 * item in first down into the heap, and Take gives back the lesser of first and heap[0]. Number -1
 * marks an empty first and is also what Take returns when the queue is empty.
 */
namespace Kelmo.Engine;

/// <summary>Gives numbers back, the one with the least value first.</summary>
internal sealed class NodeQueue
{
    static readonly (double Value, int Number) None = (double.PositiveInfinity, -1);

    /// <summary>The least one so far stays out of the heap: often it is taken at once.</summary>
    (double Value, int Number) first = None;
    (double Value, int Number)[] heap = new (double, int)[512];
    int heapCount;

    public int Count => heapCount + (first.Number >= 0 ? 1 : 0);

    public void Clear() => (first, heapCount) = (None, 0);

    public void Add(int number, double value)
    {
        var item = (Value: value, Number: number);
        // Once first was taken, the next item lands there even if the heap holds a lesser one, so
        // Take has to compare. With 3 in the heap, adding 5 fills first, and Take still returns 3.
        if (value < first.Value)
            (first, item) = (item, first);
        if (item.Number < 0)
            return;
        if (heapCount == heap.Length)
            Array.Resize(ref heap, heapCount * 2);
        var at = heapCount++;
        while (at > 0 && heap[(at - 1) / 4].Value > item.Value)
        {
            heap[at] = heap[(at - 1) / 4];
            at = (at - 1) / 4;
        }

        heap[at] = item;
    }

    public int Take()
    {
        if (heapCount == 0 || first.Value <= heap[0].Value)
        {
            var number = first.Number;
            first = None;
            return number;
        }

        var least = heap[0].Number;
        var last = heap[--heapCount];
        var at = 0;
        while (true)
        {
            var child = at * 4 + 1;
            if (child >= heapCount)
                break;
            // The end is fixed before child moves on to the least of up to four children.
            var end = Math.Min(child + 4, heapCount);
            for (var other = child + 1; other < end; other++)
                if (heap[other].Value < heap[child].Value)
                    child = other;
            if (heap[child].Value >= last.Value)
                break;
            heap[at] = heap[child];
            at = child;
        }

        heap[at] = last;
        return least;
    }
}
