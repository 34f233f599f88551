using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The links of a scene, and which parts of its ground they join.</summary>
internal sealed class LinkTable
{
    /// <summary>A wide link can be entered in places so far from each other, but not in more than that.</summary>
    const float Spacing = 0.25f;
    const int MostPlaces = 64;

    /// <summary>The middle of a link was put onto the ground; where an obstacle stands now, it is closed.</summary>
    const float Tolerance = 0.01f;

    readonly SortedDictionary<int, NavigationLink> links = [];
    int[] reached = [];
    int visit;
    int lastId;

    public bool IsOld { get; private set; }

    public bool Has(int id) => links.ContainsKey(id);

    public void Clear()
    {
        IsOld |= links.Count > 0;
        links.Clear();
    }

    public int Add(in NavigationLink link)
    {
        links.Add(++lastId, link);
        IsOld = true;
        return lastId;
    }

    public void Remove(int id) => IsOld |= links.Remove(id);

    /// <summary>Puts the links into a graph that has changed, or has other links.</summary>
    public void Place(NavigationGraph graph, Func<Vector3, float, (Vector2 Point, int Area)> locate)
    {
        IsOld = false;
        graph.ClearLinks();
        foreach (var link in links.Values)
        {
            var along = new Vector2(link.End.X - link.Start.X, link.End.Z - link.Start.Z);
            var across = Maths.SafeNormalize(new Vector3(along.Y, 0, -along.X)) * Math.Max(link.Width, 0) / 2;
            var places = (int)Math.Min(MathF.Ceiling(across.Length() / Spacing), MostPlaces / 2);
            for (var i = -places; i <= places; i++)
            {
                var aside = places == 0 ? default : across * ((float)i / places);
                var (start, end) = (locate(link.Start + aside, Tolerance), locate(link.End + aside, Tolerance));
                if (start.Area < 0 || end.Area < 0)
                    continue;
                var cost = link.Cost < 0 ? 1 : link.Cost;
                graph.AddLink(start, end, cost);
                if (link.IsTwoWay)
                    graph.AddLink(end, start, cost);
            }
        }
    }

    /// <summary>Whether any way leads from one area to another.</summary>
    public bool CanReach(NavigationGraph graph, int from, int to)
    {
        if (reached.Length < graph.IslandCount)
            Array.Resize(ref reached, graph.IslandCount * 2);
        visit++;
        reached[graph.Areas[from].Island] = visit;
        for (var hasGrown = !WasReached(graph.Areas[to].Island); hasGrown;)
        {
            hasGrown = false;
            foreach (ref readonly var link in graph.Links)
            {
                if (!WasReached(graph.Areas[link.StartArea].Island) || WasReached(graph.Areas[link.EndArea].Island))
                    continue;
                reached[graph.Areas[link.EndArea].Island] = visit;
                hasGrown = true;
            }
        }

        return WasReached(graph.Areas[to].Island);
    }

    /// <summary>In the last answer.</summary>
    public bool WasReached(int island) => reached[island] == visit;
}
