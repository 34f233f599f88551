namespace Kelmo.Engine;

/// <summary>Gives numbers back, the one with the least value first.</summary>
internal sealed class NodeQueue
{
    (double Value, int Number)[] items = new (double, int)[512];

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Add(int number, double value)
    {
        if (Count == items.Length)
            Array.Resize(ref items, Count * 2);
        var at = Count++;
        while (at > 0 && items[(at - 1) / 4].Value > value)
        {
            items[at] = items[(at - 1) / 4];
            at = (at - 1) / 4;
        }

        items[at] = (value, number);
    }

    public int Take()
    {
        var first = items[0].Number;
        var last = items[--Count];
        var at = 0;
        while (true)
        {
            var child = at * 4 + 1;
            if (child >= Count)
                break;
            var end = Math.Min(child + 4, Count);
            for (var other = child + 1; other < end; other++)
                if (items[other].Value < items[child].Value)
                    child = other;
            if (items[child].Value >= last.Value)
                break;
            items[at] = items[child];
            at = child;
        }

        items[at] = last;
        return first;
    }
}
