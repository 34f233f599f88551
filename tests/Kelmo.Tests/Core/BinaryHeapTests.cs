/*
 * Checks BinaryHeap, a heap that hands out its smallest item first, through its public operations
 * alone. One test fixes the order among equal keys, one compares a long random run with a plain
 * list, and two cover lookup by key and growth of the storage. Each test builds its own heap, so
 * they share no state.
 */
namespace Kelmo.Tests;

public class BinaryHeapTests
{
    /// <summary>
    /// Comparison looks at Key only, while record equality also covers Id. Id thus shows which of
    /// several equal keys came out, and whether a lookup goes by comparison or by equality.
    /// </summary>
    readonly record struct Entry(int Key, int Id) : IComparable<Entry>
    {
        public int CompareTo(Entry other) => Key.CompareTo(other.Key);
    }

    [Fact]
    public void Hands_out_in_order_and_equal_keys_by_the_shape_of_the_heap()
    {
        var heap = new BinaryHeap<Entry>();
        int[] keys = [5, 3, 3, 1, 3, 5, 1, 3, 1];
        for (var id = 0; id < keys.Length; id++)
            heap.Push(new Entry(keys[id], id));

        // The query is lazy: the pops happen while the next assertion enumerates it, and only then
        // is the heap empty.
        var order = Enumerable.Range(0, keys.Length).Select(_ => heap.Pop().Id);

        // What the sifting rules give, followed step by step: paths found over equal costs depend on this very order.
        Assert.Equal([3, 6, 8, 2, 7, 4, 1, 5, 0], order);
        // An empty heap answers Pop with the default value instead of throwing.
        Assert.Equal(default, heap.Pop());
        Assert.False(heap.TryPeek(out _));
    }

    [Fact]
    public void Agrees_with_sorting_through_a_long_mix_of_operations()
    {
        var random = new Random(7);
        var heap = new BinaryHeap<int>();
        var expected = new List<int>();
        for (var step = 0; step < 5000; step++)
        {
            var value = random.Next(200);
            // Four of the eight draws push, and so do 2 and 3 while the list is empty, so the heap
            // tends to grow.
            switch (random.Next(8))
            {
                case 0:
                    Assert.Equal(expected.Remove(value), heap.Remove(value));
                    break;
                case 1:
                    Assert.Equal(expected.Contains(value), heap.Contains(value));
                    break;
                case 2 or 3 when expected.Count > 0:
                    Assert.Equal(expected.Min(), heap.Peek());
                    expected.Remove(heap.Pop());
                    break;
                default:
                    heap.Push(value);
                    expected.Add(value);
                    break;
            }

            Assert.Equal(expected.Count, heap.Count);
        }

        // Two spare places in front show that CopyTo respects its start index; the rest must come
        // in ascending order.
        var copy = new int[heap.Count + 2];
        heap.Clone().CopyTo(copy, 2);
        Assert.Equal(expected.Order(), copy[2..]);
    }

    [Fact]
    public void Finds_and_removes_by_key_alone()
    {
        var heap = new BinaryHeap<Entry>();
        heap.Push(new Entry(2, 1));

        Assert.True(heap.Contains(new Entry(2, 99)));
        Assert.True(heap.Remove(new Entry(2, 99)));
        Assert.Equal(0, heap.Count);
    }

    [Fact]
    public void Capacity_doubles_when_full_and_never_goes_below_the_count()
    {
        var heap = new BinaryHeap<int>();
        var capacities = new List<int>();
        for (var i = 0; i < 9; i++)
        {
            heap.Push(i);
            capacities.Add(heap.Capacity);
        }

        // The fifth push finds 4 places full and doubles them to 8, the ninth doubles 8 to 16.
        Assert.Equal([4, 4, 4, 4, 8, 8, 8, 8, 16], capacities);
        heap.SetCapacity(2);
        Assert.Equal(9, heap.Capacity);
        heap.Clear();
        // With no places at all the next push must still make room, although twice zero is zero.
        heap.SetCapacity(0);
        heap.Push(1);
        Assert.Equal(1, heap.Pop());
    }
}
