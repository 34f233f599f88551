namespace Kelmo;

/// <summary>
/// Growable list for meshes that are refilled all the time: array and count are open to its users, the indexer
/// looks only at the array, clearing keeps everything, and <see cref="TrimToArray"/> hands out the array itself.
/// Order for a refill without garbage: <see cref="Clear"/>, <see cref="EnsureCapacity"/>, appends.
/// </summary>
public partial class FastList<T>
{
    const int SmallestCapacity = 32;

    public T[]? items;
    public int count;

    public FastList()
    {
    }

    public FastList(FastList<T> other)
    {
        if (other.items == null)
            return;
        Replace(other.count, 0);
        count = other.count;
        Array.Copy(other.items, items!, count);
    }

    public T this[int index]
    {
        get => items![index];
        set => items![index] = value;
    }

    public void Add(T item)
    {
        var array = items;
        var index = count;
        if (array == null || (uint)index >= (uint)array.Length)
        {
            Grow();
            array = items!;
        }

        array[index] = item;
        count = index + 1;
    }

    public virtual void AddXyzRef(in float x, in float y, in float z) => throw NoCoordinates();

    public virtual void AddRef(in T item)
    {
    }

    public virtual void AddXyz(float x, float y, float z) => throw NoCoordinates();

    public virtual void AddXyRef(in float x, in float y) => throw NoCoordinates();

    public virtual void AddRefIndexed(in T item, int index)
    {
    }

    public virtual void AddXy(float x, float y) => throw NoCoordinates();

    /// <summary>An index outside the elements appends.</summary>
    public void Insert(int index, T item)
    {
        if (items == null || count == items.Length)
            Grow();
        if ((uint)index >= (uint)count)
        {
            Add(item);
            return;
        }

        Array.Copy(items!, index, items!, index + 1, count - index);
        items![index] = item;
        count++;
    }

    /// <summary>An index outside the elements changes nothing.</summary>
    public void RemoveAt(int index)
    {
        if (items == null || (uint)index >= (uint)count)
            return;
        count--;
        Array.Copy(items, index + 1, items, index, count - index);
        items[count] = default!;
    }

    /// <summary>Removes the first equal element.</summary>
    public bool Remove(T item)
    {
        var index = IndexOf(item);
        RemoveAt(index);
        return index >= 0;
    }

    /// <summary>Removes and returns the last element; the default value when there is none.</summary>
    public T? Pop()
    {
        if (items == null || count == 0)
            return default;
        count--;
        var last = items[count];
        items[count] = default!;
        return last;
    }

    /// <summary>Keeps the array and what it holds.</summary>
    public void Clear() => count = 0;

    public bool Contains(T item) => IndexOf(item) >= 0;

    public int IndexOf(T item) => items == null ? -1 : Array.IndexOf(items, item, 0, count);

    /// <summary>Makes room for more than n elements (with pooled arrays: for n).</summary>
    public void EnsureCapacity(int n)
    {
        var capacity = usePooledBuffers
            ? NextPowerOfTwo(n)
            : Doubled(Math.Max(items?.Length ?? 0, SmallestCapacity), n);
        if (items == null || items.Length < capacity)
            Replace(capacity, items?.Length ?? 0);
    }

    public void Grow() => Replace(Math.Max(Doubled(items?.Length ?? 0), SmallestCapacity), items?.Length ?? 0);

    /// <summary>Cuts the array to the count; an empty list drops it.</summary>
    public void Trim()
    {
        if (count < 1)
            Drop();
        else if (count < items!.Length)
            Replace(count, count);
    }

    /// <summary>The list's own array, cut to the count; null when the list is empty.</summary>
    public T[]? TrimToArray()
    {
        Trim();
        return items;
    }

    public void Release()
    {
        count = 0;
        Drop();
    }

    /// <summary>
    /// Stable and in place. A positive result of the comparison means that its left side belongs after its right.
    /// </summary>
    public void Sort(Comparison<T> compare)
    {
        for (var sorted = 1; sorted < count; sorted++)
        {
            var item = items![sorted];
            var place = sorted;
            for (; place > 0 && compare(items[place - 1], item) > 0; place--)
                items[place] = items[place - 1];
            items[place] = item;
        }
    }

    public Enumerator GetEnumerator() => new(this);

    static NotSupportedException NoCoordinates() => new("This list does not take coordinates.");

    static int Doubled(int capacity) => (int)Math.Min(2L * capacity, Array.MaxLength);

    // Goes on past n itself: callers rely on one free slot.
    static int Doubled(int capacity, int n)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(n, Array.MaxLength);
        while (capacity <= n)
            capacity = Doubled(capacity);
        return capacity;
    }

    /// <summary>Walks the list as it is at each step: elements appended meanwhile are visited too.</summary>
    public struct Enumerator(FastList<T> list)
    {
        int index = -1;

        public readonly T Current => list.items![index];

        public bool MoveNext() => list.items != null && ++index < list.count;
    }
}
