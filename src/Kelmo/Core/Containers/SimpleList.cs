namespace Kelmo;

/// <summary>A growable array whose indexer is bounded by the buffer alone, not by the count.</summary>
public sealed class SimpleList<T>(int capacity = 8)
{
    const int SmallestGrowth = 32;

    T[]? buffer = new T[capacity];
    int size;

    public int Count => size;

    public T this[int index]
    {
        get => buffer![index];
        set => buffer![index] = value;
    }

    public void Add(T item)
    {
        if (buffer == null || size == buffer.Length)
            Grow();
        buffer![size++] = item;
    }

    /// <summary>An index at or past the end appends.</summary>
    public void Insert(int index, T item)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (index >= size)
        {
            Add(item);
            return;
        }

        if (size == buffer!.Length)
            Grow();
        Array.Copy(buffer, index, buffer, index + 1, size - index);
        buffer[index] = item;
        size++;
    }

    /// <summary>An index at or past the end changes nothing.</summary>
    public void RemoveAt(int index)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (buffer == null || index >= size)
            return;
        size--;
        Array.Copy(buffer, index + 1, buffer, index, size - index);
        buffer[size] = default!;
    }

    public bool Remove(T item)
    {
        var index = buffer == null ? -1 : Array.IndexOf(buffer, item, 0, size);
        if (index < 0)
            return false;
        RemoveAt(index);
        return true;
    }

    /// <summary>Keeps the buffer and what it holds.</summary>
    public void Clear() => size = 0;

    public void Release()
    {
        size = 0;
        buffer = null;
    }

    public void Trim()
    {
        if (size == 0)
            buffer = null;
        else if (size < buffer!.Length)
            Array.Resize(ref buffer, size);
    }

    /// <summary>The list's own buffer cut to the count, not a copy; null when the list is empty.</summary>
    public T[]? ToArray()
    {
        Trim();
        return buffer;
    }

    void Grow() => Array.Resize(ref buffer, Math.Max(buffer?.Length * 2 ?? 0, SmallestGrowth));
}
