namespace Kelmo.Engine;

/// <summary>
/// The graphics of one canvas that the pointer may hit. Callers take out those that should not be asked.
/// </summary>
public sealed class HitList
{
    readonly List<Graphic> graphics = [];
    readonly Dictionary<Graphic, int> places = [];

    public int Count => graphics.Count;

    public Graphic this[int index] => graphics[index];

    public bool Contains(Graphic graphic) => places.ContainsKey(graphic);

    public void Add(Graphic graphic)
    {
        if (places.TryAdd(graphic, graphics.Count))
            graphics.Add(graphic);
    }

    /// <summary>The last one takes the free place: the order means nothing.</summary>
    public void Remove(Graphic graphic)
    {
        if (!places.Remove(graphic, out var place))
            return;
        var last = graphics[^1];
        graphics.RemoveAt(graphics.Count - 1);
        if (place == graphics.Count)
            return;
        graphics[place] = last;
        places[last] = place;
    }
}
