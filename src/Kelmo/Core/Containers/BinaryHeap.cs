namespace Kelmo;

/// <summary>
/// Min-heap over an array. The order in which equal elements come out is fixed by the sifting rules below, and
/// found paths depend on it: a rising element stays below an equal parent, a sinking one stays above an equal
/// child, and of two equal children the right one moves up.
/// </summary>
public sealed class BinaryHeap<T> where T : IComparable<T>
{
    const int DefaultCapacity = 4;

    T[] items = new T[DefaultCapacity];
    int count;
    bool sorted;

    public BinaryHeap()
    {
    }

    /// <summary>Takes the first <paramref name="count"/> elements as they stand: they must be in heap order.</summary>
    public BinaryHeap(T[] source, int count)
    {
        var elements = source.AsSpan(0, count);
        SetCapacity(count);
        elements.CopyTo(items);
        this.count = count;
    }

    public int Count => count;

    public int Capacity => items.Length;

    /// <summary>Never goes below the count.</summary>
    public void SetCapacity(int capacity)
    {
        capacity = Math.Max(capacity, count);
        if (capacity != items.Length)
            Array.Resize(ref items, capacity);
    }

    public void Push(T item)
    {
        if (count == items.Length)
            SetCapacity(Math.Max(DefaultCapacity, count * 2));
        SiftUp(count, item);
        count++;
    }

    /// <summary>Removes and returns the smallest element; the default value when there is none.</summary>
    public T? Pop()
    {
        if (count == 0)
            return default;
        var top = items[0];
        count--;
        var last = items[count];
        items[count] = default!;
        if (count > 0)
            SiftDown(last);
        return top;
    }

    public bool TryPeek(out T item)
    {
        item = count > 0 ? items[0] : default!;
        return count > 0;
    }

    /// <summary>The smallest element, without looking at the count.</summary>
    public T Peek() => items[0];

    public void Clear() => count = 0;

    /// <summary>True when an element compares equal to the item, whatever its other fields hold.</summary>
    public bool Contains(T item) => IndexOf(item) >= 0;

    /// <summary>Removes one element that compares equal to the item.</summary>
    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index < 0)
            return false;
        count--;
        Array.Copy(items, index + 1, items, index, count - index);
        items[count] = default!;
        return true;
    }

    /// <summary>Copies all elements in ascending order.</summary>
    public void CopyTo(T[] target, int index)
    {
        EnsureSorted();
        Array.Copy(items, 0, target, index, count);
    }

    public BinaryHeap<T> Clone() => new(items, count);

    int IndexOf(T item)
    {
        EnsureSorted();
        return Array.BinarySearch(items, 0, count, item);
    }

    // Ascending order is heap order too, so pushing and popping go on from here.
    void EnsureSorted()
    {
        if (sorted)
            return;
        Array.Sort(items, 0, count);
        sorted = true;
    }

    void SiftUp(int position, T item)
    {
        sorted = false;
        var heap = items;
        while (position > 0)
        {
            var parent = (position - 1) >> 1;
            if (item.CompareTo(heap[parent]) >= 0)
                break;
            heap[position] = heap[parent];
            position = parent;
        }

        heap[position] = item;
    }

    void SiftDown(T item)
    {
        sorted = false;
        var heap = items.AsSpan(0, count);
        var position = 0;
        var child = 1;
        while (child < heap.Length)
        {
            var right = child + 1;
            if (right < heap.Length && heap[child].CompareTo(heap[right]) >= 0)
                child = right;
            if (item.CompareTo(heap[child]) <= 0)
                break;
            heap[position] = heap[child];
            position = child;
            child = 2 * position + 1;
        }

        heap[position] = item;
    }
}
