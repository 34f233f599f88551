namespace Kelmo;

/// <summary>
/// The jump regions of a scene, numbered from 1, with the ways that the scripts worked out between them. Route nodes:
/// k is the entry of region k, k plus the number of regions its exit.
/// </summary>
internal sealed class RegionMap
{
    readonly Dictionary<(int From, int To), List<RegionLink>> links = [];
    readonly Dictionary<(int From, int To), RegionRoute> routes = [];

    public List<JumpRegion> Regions { get; } = [];

    public IReadOnlyDictionary<(int From, int To), RegionRoute> Routes => routes;

    public JumpRegion this[int number] => Regions[number - 1];

    public void AddRoute(int from, int to, RegionRoute route)
    {
        CheckNode(from);
        CheckNode(to);
        routes[(from, to)] = route;
    }

    /// <param name="from">The region in which a route starts.</param>
    /// <param name="to">The region in which it ends.</param>
    public void AddLink(int from, int to, RegionLink link)
    {
        CheckRegion(link.From);
        CheckRegion(link.To);
        if (!links.TryGetValue((from, to), out var list))
            links[(from, to)] = list = [];
        list.Add(link);
    }

    public IReadOnlyList<RegionLink>? LinksBetween(int from, int to) => links.GetValueOrDefault((from, to));

    void CheckNode(int node)
    {
        if (node < 1 || node > 2 * Regions.Count)
            throw new ArgumentOutOfRangeException(nameof(node), node, $"{Regions.Count} regions have no such route node");
    }

    void CheckRegion(int number)
    {
        if (number < 1 || number > Regions.Count)
            throw new ArgumentOutOfRangeException(nameof(number), number, "there is no such region");
    }
}
