/*
 * Fixes the behaviour of the growable lists FastList and SimpleList, including what they leave in
 * their backing arrays. Most tests fill a FastList through ListOf, change it, and compare the used
 * part of its array through Elements. The tests on capacity, trimming and pooling look at the
 * array itself, because callers can hold on to it or share it.
 */
using System.Numerics;

namespace Kelmo.Tests;

public class ListTests
{
    static FastList<T> ListOf<T>(params T[] elements)
    {
        var list = new FastList<T>();
        foreach (var element in elements)
            list.Add(element);
        return list;
    }

    /// <summary>
    /// Reads the backing array directly and cuts it at count, so stale slots behind the last
    /// element stay out of comparisons. The array must exist.
    /// </summary>
    static T[] Elements<T>(FastList<T> list) => list.items![..list.count];

    /// <summary>
    /// The array must end up longer than the number asked for: 40 slots serve 39 but double to 80
    /// for 40. Growth starts at 32 and doubles, so 100 gives 128, and 5 slots become 32 even though
    /// 3 would fit.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 32)]
    [InlineData(0, 31, 32)]
    [InlineData(0, 32, 64)]
    [InlineData(0, 100, 128)]
    [InlineData(40, 39, 40)]
    [InlineData(40, 40, 80)]
    [InlineData(5, 3, 32)]
    public void Room_is_made_for_more_than_asked(int slots, int asked, int expected)
    {
        var list = new FastList<int> { items = slots == 0 ? null : new int[slots] };

        list.EnsureCapacity(asked);

        Assert.Equal(expected, list.items!.Length);
        Assert.Throws<ArgumentOutOfRangeException>(() => list.EnsureCapacity(int.MaxValue));
    }

    [Fact]
    public void Elements_move_as_they_are_inserted_and_removed()
    {
        // Removing the first 'b' leaves "acb". The inserts give "xacbyz", since an index outside
        // the list appends; RemoveAt(1) then takes out 'a', and the calls with 5 and -1 change
        // nothing.
        var list = ListOf('a', 'b', 'c', 'b');

        Assert.True(list.Remove('b'));
        Assert.False(list.Remove('x'));
        list.Insert(0, 'x');
        list.Insert(-1, 'y');
        list.Insert(99, 'z');
        list.RemoveAt(1);
        list.RemoveAt(5);
        list.RemoveAt(-1);

        Assert.Equal("xcbyz", Elements(list));
        // The slot freed by RemoveAt is reset, so a removed element is not kept alive by the
        // array.
        Assert.Equal('\0', list.items![5]);
        Assert.Equal('z', list.Pop());
        Assert.Equal(2, list.IndexOf('b'));
        list.Clear();
        // Clear only resets the count: the indexer still reads the old 'x', whereas Pop and
        // IndexOf respect the count.
        Assert.Equal(('x', '\0', -1), (list[0], list.Pop(), list.IndexOf('x')));
    }

    [Fact]
    public void Trimming_hands_out_the_array_itself()
    {
        var list = ListOf(1, 2, 3);

        var array = list.TrimToArray();

        Assert.Equal([1, 2, 3], array!);
        Assert.Same(array, list.items);
        // The trimmed array has exactly 3 slots and is full, so this Add has to move the elements
        // to a new one of 32.
        list.Add(4);
        Assert.Equal(32, list.items!.Length);
        list.Clear();
        Assert.Null(list.TrimToArray());
        // The copy gets an array of exactly 2 slots, so nothing follows index 2.
        Assert.Empty(new FastList<int>(ListOf(5, 6)) { count = 0 }.items![2..]);
    }

    [Fact]
    public void Sorting_keeps_equal_elements_in_order()
    {
        var random = new Random(3);
        // 300 pairs share only 20 keys, so many compare as equal, and their ids reveal a change of
        // order. OrderBy is stable and serves as the reference.
        var pairs = Enumerable.Range(0, 300).Select(id => (Key: random.Next(20), Id: id)).ToArray();
        var list = ListOf(pairs);

        list.Sort((left, right) => left.Key - right.Key);

        Assert.Equal(pairs.OrderBy(pair => pair.Key), Elements(list));
    }

    [Fact]
    public void A_walk_visits_what_is_appended_meanwhile()
    {
        var list = ListOf(1, 2);
        var seen = new List<int>();

        // The walk reads the count as it goes: 1 appends 3, 2 appends 4, and those two append
        // nothing, so it ends.
        foreach (var element in list)
        {
            seen.Add(element);
            if (element < 3)
                list.Add(element + 2);
        }

        Assert.Equal([1, 2, 3, 4], seen);
        foreach (var element in new FastList<int>())
            Assert.Fail($"{element}");
    }

    [Fact]
    public void Coordinates_fit_only_lists_of_vectors()
    {
        FastList<Vector2> flat = new Vector2List();
        FastList<Vector3> deep = new Vector3List();
        var plain = new FastList<int>();

        flat.AddXy(1, 2);
        flat.AddRef(new Vector2(3, 4));
        deep.AddXy(1, 2);
        deep.AddXyz(1, 2, 3);
        // On a list that is not made of vectors, AddRef adds nothing and does not throw, unlike
        // AddXy; the count below stays 0.
        plain.AddRef(5);

        Assert.Equal([new(1, 2), new(3, 4)], Elements(flat));
        Assert.Equal([new(1, 2, 0), new(1, 2, 3)], Elements(deep));
        Assert.Throws<NotSupportedException>(() => flat.AddXyz(1, 2, 3));
        Assert.Throws<NotSupportedException>(() => plain.AddXy(1, 2));
        Assert.Equal(0, plain.count);
    }

    // A type of its own, so that the switch reaches no other test's lists.
    readonly record struct Pooled(int Value);

    [Fact]
    public void Lists_of_one_type_can_share_their_arrays()
    {
        // The switch is static per element type and stays on after the test.
        FastList<Pooled>.usePooledBuffers = true;
        var first = new FastList<Pooled>();
        first.EnsureCapacity(32);
        first.Add(new Pooled(7));
        var array = first.items;
        first.Release();

        var second = new FastList<Pooled>();
        second.EnsureCapacity(32);

        Assert.Same(array, second.items);
        // The pooled array is handed on with its old contents, and the indexer shows them although
        // nothing was added to this list.
        Assert.Equal(7, second[0].Value);
        second.EnsureCapacity(33);
        Assert.Equal((64, 7), (second.items!.Length, second[0].Value));

        // Back in the pool are arrays of 32, 5 and 5, given back at 10, 20 and 11 seconds.
        FastList<Pooled>.TakeBuffer(32);
        FastList<Pooled>.GiveBackBuffer(new(32), 10);
        FastList<Pooled>.GiveBackBuffer(new(5), 20);
        FastList<Pooled>.GiveBackBuffer(new(5), 11);
        // At 41 seconds the array given back at 10 is 31 seconds old and goes, while the one from
        // 11 is 30 seconds old and stays. Taking a 32 then yields a new buffer with release time
        // 0.
        FastList<Pooled>.TrimPool(41);
        Assert.Equal(0, FastList<Pooled>.TakeBuffer(32).ReleaseTime);
        Assert.Equal([20, 11], new[] { 5, 5 }.Select(size => FastList<Pooled>.TakeBuffer(size).ReleaseTime));
    }

    [Fact]
    public void The_simple_list_grows_cuts_and_shares_its_buffer()
    {
        // Index 99 appends, so the list holds 0 to 8. Then -1 goes in front, 0 is removed, index
        // 20 is ignored, and 4 is taken out below.
        var list = new SimpleList<int>();
        for (var i = 0; i < 9; i++)
            list.Insert(99, i);
        list.Insert(0, -1);
        list.RemoveAt(1);
        list.RemoveAt(20);

        Assert.True(list.Remove(4));
        Assert.False(list.Remove(4));
        // The indexer is bounded by the 32 slots of the buffer, not by the count. This must be
        // checked before ToArray, which cuts the buffer to the 8 elements.
        Assert.Equal(0, list[31]);
        Assert.Throws<IndexOutOfRangeException>(() => list[32]);
        Assert.Equal([-1, 1, 2, 3, 5, 6, 7, 8], list.ToArray()!);
        Assert.Same(list.ToArray(), list.ToArray());
        list.Clear();
        Assert.Null(list.ToArray());
        list.Add(1);
        Assert.Equal(0, list[31]);
    }
}
