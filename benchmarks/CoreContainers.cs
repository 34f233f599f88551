/*
 * Compares the project's list and heap with their counterparts in the framework, and measures the
 * object pool alone. Each comparison has a pair of methods that do the same steps on either type,
 * and both get the same keys. Compare and Measure pass such work to Best, which repeats it and
 * returns the fastest time for one item and the bytes allocated. The containers are kept between
 * repetitions, so growth to full size falls into the first ones.
 */
using System.Diagnostics;

namespace Kelmo.Benchmarks;

/// <summary>
/// Lists, heap and pools beside the framework's own. Wanted: no garbage, the list level with List, the heap within one
/// and a half times PriorityQueue.
/// </summary>
public static class CoreContainers
{
    const int Count = 100_000;

    readonly record struct Entry(float Key, int Id) : IComparable<Entry>
    {
        /// <summary>
        /// Only the key decides. Entries with equal keys may come out in any order, which does not
        /// matter to the sums of ids.
        /// </summary>
        public int CompareTo(Entry other) => Key.CompareTo(other.Key);
    }

    sealed class Pooled;

    public static void Run()
    {
        var (fast, list) = (new FastList<int>(), new List<int>());
        Compare("list, filled and walked", () => Fill(fast), () => Fill(list));

        // A fixed seed gives the same keys in each run of the program, so results can be compared.
        var random = new Random(1);
        var keys = Enumerable.Range(0, Count).Select(_ => random.NextSingle()).ToArray();
        var (heap, queue) = (new BinaryHeap<Entry>(), new PriorityQueue<int, float>());
        Compare("heap, filled and emptied", () => Drain(heap, keys), () => Drain(queue, keys));
        Compare("heap as a path finder uses it", () => Search(heap, keys), () => Search(queue, keys));

        var pool = new ObjectPool<Pooled>();
        pool.Init(20, 50);
        Measure("pool, taken and given back", () =>
        {
            // Release is given the hash code of the object, not the object itself. Each one goes
            // back before the next is taken, so no more than one is out at a time.
            for (var i = 0; i < Count; i++)
                pool.Release(pool.Get()!.GetHashCode());
            return 0;
        });
    }

    static long Fill(FastList<int> list)
    {
        list.Clear();
        for (var i = 0; i < Count; i++)
            list.Add(i);
        // The sum uses each item, so the walk cannot be dropped as dead code. It needs a long: 0
        // to 99,999 add up to 4,999,950,000, more than an int holds.
        long sum = 0;
        foreach (var item in list)
            sum += item;
        return sum;
    }

    /// <summary>
    /// Must do the same steps as its twin for FastList, or the printed ratio compares different
    /// work. The same holds for the pairs of Drain and Search.
    /// </summary>
    static long Fill(List<int> list)
    {
        list.Clear();
        for (var i = 0; i < Count; i++)
            list.Add(i);
        long sum = 0;
        foreach (var item in list)
            sum += item;
        return sum;
    }

    static long Drain(BinaryHeap<Entry> heap, float[] keys)
    {
        // All keys go in before the first comes out, so the heap reaches its full 100,000 entries.
        // It is empty again at the end, ready for the next repetition.
        for (var i = 0; i < keys.Length; i++)
            heap.Push(new Entry(keys[i], i));
        long sum = 0;
        while (heap.Count > 0)
            sum += heap.Pop().Id;
        return sum;
    }

    static long Drain(PriorityQueue<int, float> queue, float[] keys)
    {
        for (var i = 0; i < keys.Length; i++)
            queue.Enqueue(i, keys[i]);
        long sum = 0;
        while (queue.TryDequeue(out var id, out _))
            sum += id;
        return sum;
    }

    // A thousand open entries; each step takes the cheapest and adds two slightly dearer ones, or none.
    static long Search(BinaryHeap<Entry> heap, float[] keys)
    {
        // A search ends with 1,000 entries still open, which would otherwise add to those of the
        // next repetition.
        heap.Clear();
        long sum = 0;
        for (var i = 0; i < keys.Length; i++)
        {
            // The first 1,000 steps only push, starting from key 0. Each later step pops one entry
            // and pushes one, so the size stays at 1,000. A popped key of 0.2 and a keys[i] of 0.3
            // push 0.5.
            var cheapest = i < 1000 ? default : heap.Pop();
            sum += cheapest.Id;
            heap.Push(new Entry(cheapest.Key + keys[i], i));
        }

        return sum;
    }

    static long Search(PriorityQueue<int, float> queue, float[] keys)
    {
        queue.Clear();
        long sum = 0;
        for (var i = 0; i < keys.Length; i++)
        {
            var (id, key) = (0, 0f);
            // While the queue is being filled, id and key stay 0, which matches the default Entry
            // of the heap's version.
            if (i >= 1000)
                queue.TryDequeue(out id, out key);
            sum += id;
            queue.Enqueue(i, key + keys[i]);
        }

        return sum;
    }

    static void Compare(string name, Func<long> ours, Func<long> theirs)
    {
        var rival = Best(theirs, out _);
        var time = Best(ours, out var garbage);
        Console.WriteLine($"{name}: {time:f1} ns, {time / rival:f2} times the framework's, {garbage} bytes of garbage");
    }

    static void Measure(string name, Func<long> work) =>
        Console.WriteLine($"{name}: {Best(work, out var garbage):f1} ns, {garbage} bytes of garbage");

    static double Best(Func<long> work, out long garbage)
    {
        var best = double.MaxValue;
        garbage = 0;
        for (var run = 0; run < 30; run++)
        {
            // Overwritten in each repetition, so the caller gets the bytes of the last one, when
            // the containers have long grown. They are for the whole run, while the time is for
            // one item: a run of 1 ms gives 10 ns.
            garbage = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.GetTimestamp();
            work();
            best = Math.Min(best, Stopwatch.GetElapsedTime(watch).TotalNanoseconds / Count);
            garbage = GC.GetAllocatedBytesForCurrentThread() - garbage;
        }

        return best;
    }
}
