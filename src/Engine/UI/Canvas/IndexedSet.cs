using System.Collections;

namespace Kelmo.Engine;

/// <summary>
/// Each member once, in an order that means nothing. Looking for one takes the same time however many there are.
/// </summary>
public sealed class IndexedSet<T> : IReadOnlyList<T> where T : class
{
    readonly List<T> members = [];
    readonly Dictionary<T, int> places = [];

    public int Count => members.Count;

    public T this[int index] => members[index];

    public bool Contains(T member) => places.ContainsKey(member);

    public void Add(T member)
    {
        if (places.TryAdd(member, members.Count))
            members.Add(member);
    }

    /// <summary>The last one takes the free place.</summary>
    public void Remove(T member)
    {
        if (!places.Remove(member, out var place))
            return;
        var last = members[^1];
        members.RemoveAt(members.Count - 1);
        if (place == members.Count)
            return;
        members[place] = last;
        places[last] = place;
    }

    public void MoveTo(List<T> into)
    {
        into.AddRange(members);
        members.Clear();
        places.Clear();
    }

    public IEnumerator<T> GetEnumerator() => members.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
