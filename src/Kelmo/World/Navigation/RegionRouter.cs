using System.Numerics;

namespace Kelmo;

/// <summary>
/// Plans a route of walks and jumps. Serves one thread; points in different regions always go through the links that
/// the scripts gave, even where a straight walk is free.
/// </summary>
internal sealed class RegionRouter(RegionMap map)
{
    /// <summary>A route that ends this close to a region's entry goes on across it.</summary>
    const float EndJumpDistance = 2;

    readonly GridPathFinder finder = new();
    readonly List<AStarPoint> points = [];
    readonly Dictionary<(int From, int To), RegionRoute> requestRoutes = [];
    readonly int count = map.Regions.Count;
    CellGrid grid = CellGrid.None;

    int StartNode => 2 * count + 1;

    int GoalNode => 2 * count + 2;

    /// <summary>Ends the running request, and all later ones, without a route. From any thread.</summary>
    public void Cancel() => finder.Cancel();

    /// <summary>Empty when there is no way.</summary>
    /// <param name="regionOf">The region of a cell, 0 for none.</param>
    public List<PathSegment> FindRoute(
        CellGrid cells, Func<AStarPoint, int> regionOf, Vector2 from, Vector2 to, float range, bool skipEndJump)
    {
        grid = cells;
        if (count == 0)
            return Walk(from, to, range);
        var route = AcrossRegions(regionOf(CellGrid.CellOf(from)), regionOf(CellGrid.CellOf(to)), from, to, range);
        if (route.Count > 0 && !skipEndJump)
            AddEndJump(route);
        return route;
    }

    List<PathSegment> AcrossRegions(int startRegion, int goalRegion, Vector2 from, Vector2 to, float range)
    {
        requestRoutes.Clear();
        if (startRegion == goalRegion)
            AddWaysWithin(startRegion, from, to, range);
        else if (!AddBestLink(startRegion, goalRegion, from, to, range))
            return [];

        var route = new List<PathSegment>();
        var nodes = ShortestWay();
        for (var i = 1; i < nodes.Count; i++)
            route.AddRange(RouteBetween(nodes[i - 1], nodes[i])!.Segments.Select(segment => segment.Copy()));
        return route;
    }

    /// <summary>Besides the direct walk, the jumps across the own region that might be shorter.</summary>
    void AddWaysWithin(int region, Vector2 from, Vector2 to, float range)
    {
        var direct = Walk(from, to, range);
        AddRoute(StartNode, GoalNode, direct);
        var directCost = direct.Count > 0 ? TotalLength(direct) : float.PositiveInfinity;
        foreach (var link in map.LinksBetween(region, region) ?? [])
        {
            var jump = map.Routes.GetValueOrDefault((link.From, link.From + count))?.Cost ?? -1;
            var own = map[link.From];
            if (directCost > Vector2.Distance(from, own.Entry) + Vector2.Distance(to, own.Exit) + jump)
                AddLegs(link.From, link.From, from, to, range);
        }
    }

    bool AddBestLink(int startRegion, int goalRegion, Vector2 from, Vector2 to, float range)
    {
        var best = map.LinksBetween(startRegion, goalRegion)?
            .Select(link => (Link: link, Cost: Estimate(link)))
            .Where(candidate => !float.IsNaN(candidate.Cost))
            .OrderBy(candidate => candidate.Cost)
            .Select(candidate => (RegionLink?)candidate.Link)
            .FirstOrDefault();
        if (best is not { } link)
            return false;
        AddLegs(link.From, link.To, from, to, range);
        return true;

        float Estimate(RegionLink link) =>
            Vector2.Distance(from, map[link.From].Entry) + Vector2.Distance(to, map[link.To].Exit) + link.Cost;
    }

    /// <summary>The walks to the first region's entry and from the last one's exit; the jumps come from the map.</summary>
    void AddLegs(int first, int last, Vector2 from, Vector2 to, float range)
    {
        AddRoute(StartNode, first, Walk(from, map[first].Entry, 0));
        AddRoute(count + last, GoalNode, Walk(map[last].Exit, to, range));
    }

    void AddRoute(int from, int to, List<PathSegment> segments)
    {
        if (segments.Count > 0)
            requestRoutes[(from, to)] = new RegionRoute(TotalLength(segments), segments);
    }

    /// <summary>Straight when nothing stands in the way, else around it.</summary>
    List<PathSegment> Walk(Vector2 from, Vector2 to, float range)
    {
        var way = to - from;
        var length = way.Length();
        if (StraightWalk.Try(grid, from, way, length, true, out _))
            return [new PathSegment(from, length > range ? from + way / length * (length - range) : from)];
        if (!finder.FindPoints(grid, points, from, to, range, false))
            return [];

        var segments = new List<PathSegment>();
        for (var i = points.Count - 1; i > 0; i--)
            segments.Add(new PathSegment(new Vector2(points[i].x, points[i].y), new Vector2(points[i - 1].x, points[i - 1].y)));
        return segments;
    }

    void AddEndJump(List<PathSegment> route)
    {
        var end = route[^1].endPos;
        var index = map.Regions.FindIndex(region => Vector2.Distance(region.Entry, end) <= EndJumpDistance);
        if (index < 0)
            return;
        var region = map.Regions[index];
        var type = region.IsSpecial ? PathSegmentType.SPECIALJUMP : PathSegmentType.CONTINUESJUMP;
        route.Add(new PathSegment(region.Entry, region.Exit, type, index + 1));
    }

    /// <summary>The cheapest way over the route nodes from start to goal; of equal ones the lower node counts first.</summary>
    List<int> ShortestWay()
    {
        var costs = new float[GoalNode + 1];
        var before = new int[GoalNode + 1];
        var isDone = new bool[GoalNode + 1];
        Array.Fill(costs, float.PositiveInfinity);
        costs[StartNode] = 0;
        while (!isDone[GoalNode])
        {
            var next = -1;
            for (var node = 1; node < costs.Length; node++)
                if (!isDone[node] && costs[node] < (next < 0 ? float.PositiveInfinity : costs[next]))
                    next = node;
            if (next < 0)
            {
                ClientLog.Info("No route from node {0} to {1}.", StartNode, GoalNode);
                return [];
            }

            isDone[next] = true;
            for (var node = 1; node < costs.Length; node++)
            {
                if (isDone[node] || RouteBetween(next, node) is not { Cost: >= 0 } route)
                    continue;
                var cost = costs[next] + route.Cost;
                if (cost < costs[node])
                    (costs[node], before[node]) = (cost, next);
            }
        }

        var way = new List<int> { GoalNode };
        while (way[^1] != StartNode)
            way.Add(before[way[^1]]);
        way.Reverse();
        return way;
    }

    RegionRoute? RouteBetween(int from, int to) =>
        requestRoutes.GetValueOrDefault((from, to)) ?? map.Routes.GetValueOrDefault((from, to));

    static float TotalLength(List<PathSegment> segments) => segments.Sum(segment => segment.Length);
}
