/*
 * Answers where walkers can stand and how they get from place to place on one ground. Boxes go to
 * ObstacleCuts and links to LinkTable; the graph is rebuilt and links are placed only when a
 * question comes, through Current. The question then turns its points into areas with Locate,
 * works in plan on x and z, and gets heights back from OnGround. The lists found and corners are
 * reused, so a world answers one question at a time.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// The ground of a scene with its obstacles and links, and the questions about it. <see cref="Navigation"/> asks that of the
/// present scene; who keeps several, as a server does, makes one for each.
/// </summary>
public sealed class NavigationWorld
{
    /// <summary>So far beside the ground an end of a way may lie.</summary>
    const float EndTolerance = 1;

    /// <summary>Heights of points and of the ground may differ by this on the same floor.</summary>
    const float FloorTolerance = 0.5f;

    /// <summary>Whoever asks about a place on another floor does not mean this one.</summary>
    const float FloorHeight = 1;

    /// <summary>Corners of areas that meet lie so near to each other.</summary>
    const float MeetingTolerance = 0.0005f;

    readonly WaySearch search = new();
    readonly ObstacleCuts cuts = new();
    readonly LinkTable links = new();
    /// <summary>
    /// Pieces from the latest Locate; IsStraightWayFree reads them after its own call, so nothing
    /// may call Locate in between.
    /// </summary>
    readonly List<int> found = [];
    readonly List<(Vector2 Point, int Area)> corners = [];
    NavigationMesh? mesh;

    public void Enter(NavigationMesh ground)
    {
        mesh = ground;
        cuts.Enter(ground);
        links.Clear();
    }

    public void Leave(NavigationMesh ground)
    {
        // A ground that was already replaced must not take the newer one away: after Enter(A) and
        // Enter(B), a late Leave(A) changes nothing.
        if (mesh != ground && mesh is not null)
            return;
        mesh = null;
        cuts.Enter(null);
        links.Clear();
    }

    internal void Add(in NavigationBox box) => cuts.Add(box);

    internal void Remove(in NavigationBox box) => cuts.Remove(box);

    internal bool HasLink(int id) => links.Has(id);

    internal void RemoveLink(int id) => links.Remove(id);

    internal NavigationLinkHandle AddLink(in NavigationLink link)
    {
        // Ends are looked up on the uncut graph, where area and piece numbers agree, so no Refresh
        // is needed and a box standing on an end does not refuse the link. The sum is finite only
        // if both numbers are.
        if (mesh == null || !float.IsFinite(link.Width + link.Cost)
            || Locate(mesh.Graph, null, link.Start, EndTolerance) is not { Area: >= 0 } start
            || Locate(mesh.Graph, null, link.End, EndTolerance) is not { Area: >= 0 } end)
            return default;
        return new NavigationLinkHandle(links.Add(link with
        {
            Start = OnGround(mesh.Graph, start),
            End = OnGround(mesh.Graph, end),
        }));
    }

    public bool FindWay(Vector3 from, Vector3 to, NavigationWay way)
    {
        way.Corners.Clear();
        way.Status = WayStatus.Invalid;
        if (Current() is not { } graph
            || Locate(graph, cuts, from, EndTolerance) is not { Area: >= 0 } start
            || Locate(graph, cuts, to, EndTolerance) is not { Area: >= 0 } end)
            return false;

        way.Status = WayStatus.Complete;
        // CanReach comes first because NearestReachable asks the same table which islands were
        // reached.
        if (!links.CanReach(graph, start.Area, end.Area))
        {
            way.Status = WayStatus.Partial;
            end = NearestReachable(graph, to);
        }

        if (!search.Find(graph, start.Area, start.Point, end.Area, end.Point, corners))
        {
            way.Status = WayStatus.Invalid;
            return false;
        }

        // A later corner stays only if its point differs from the one before. The last is kept
        // anyway while the way has fewer than two: when the search gives A, A, both stay, so the
        // way still has two ends.
        for (var i = 0; i < corners.Count; i++)
            if (way.Corners.Count < 2 && i == corners.Count - 1 || i == 0 || corners[i].Point != corners[i - 1].Point)
                way.Corners.Add(OnGround(graph, corners[i]));
        return true;
    }

    public bool IsStraightWayFree(Vector3 from, Vector3 to)
    {
        if (Current() is not { } graph || !IsFinite(to)
            || Locate(graph, cuts, from, EndTolerance) is not { Area: >= 0 } start)
            return false;
        if (IsStraightWayFree(graph, start, to))
            return true;

        // Where several areas meet, the way may lead into any of them.
        var height = OnGround(graph, start).Y;
        // Locate chose a single area, yet a start on a shared border lies in several, and the line
        // may be free only from another. Pieces whose height differs by more than FloorTolerance
        // are skipped as other floors.
        foreach (var piece in found)
        {
            if (Math.Abs(mesh!.Pieces[piece].HeightAt(start.Point) - height) > FloorTolerance)
                continue;
            var (first, count) = cuts.AreasOf(piece);
            for (var area = first; area < first + count; area++)
                if (area != start.Area && graph.Areas[area].Island == graph.Areas[start.Area].Island
                    && PlanOutline.Contains(graph.Areas[area].Corners, start.Point, MeetingTolerance)
                    && IsStraightWayFree(graph, (start.Point, area), to))
                    return true;
        }

        return false;
    }

    public bool FindNearest(Vector3 point, float radius, out Vector3 nearest)
    {
        nearest = point;
        // Unlike the ends of a way, places more than FloorHeight above or below the point are
        // refused.
        if (Current() is not { } graph || Locate(graph, cuts, point, radius, FloorHeight) is not { Area: >= 0 } place)
            return false;
        nearest = OnGround(graph, place);
        return true;
    }

    /// <summary>Null without ground.</summary>
    NavigationGraph? Current()
    {
        if (mesh == null)
            return null;
        // Refresh stands first because it sets the graph and must run each time. A rebuild
        // renumbers the areas of cut pieces, so links are placed again. That overwrites found,
        // hence it has to end before a question locates its own points.
        if (cuts.Refresh(out var graph) || links.IsOld)
            PlaceLinks(graph);
        return graph;
    }

    void PlaceLinks(NavigationGraph graph) => links.Place(graph, (point, radius) => Locate(graph, cuts, point, radius));

    /// <summary>The area nearest to a point, and where in it; -1 when none is near.</summary>
    (Vector2 Point, int Area) Locate(
        NavigationGraph graph, ObstacleCuts? obstacles, Vector3 point, float radius, float height = float.PositiveInfinity)
    {
        var place = new Vector2(point.X, point.Z);
        var (nearest, least) = ((Point: place, Area: -1), float.PositiveInfinity);
        if (!IsFinite(point) || !(radius >= 0))
            return nearest;
        found.Clear();
        // Touches is strict, so with radius 0 a bare point would miss pieces it only borders on;
        // the margin gives the rectangle some size.
        var reach = radius + 0.001f;
        mesh!.Grid.Collect(new PlanRect(place.X - reach, place.Y - reach, place.X + reach, place.Y + reach), found);
        foreach (var piece in found)
        {
            var (first, count) = obstacles?.AreasOf(piece) ?? (piece, 1);
            for (var area = first; area < first + count; area++)
            {
                var candidate = PlanOutline.Nearest(graph.Areas[area].Corners, place);
                var distance = Vector2.Distance(candidate, place);
                var apart = Math.Abs(mesh.Pieces[piece].HeightAt(candidate) - point.Y);
                // Height differences up to FloorTolerance cost nothing, the rest counts like
                // distance. A floor 3 below the point gives 2.5, while a ledge 0.2 aside at the
                // same height gives 0.2 and wins.
                var value = distance + Math.Max(0, apart - FloorTolerance);
                if (distance <= reach && apart <= height && value < least)
                    (nearest, least) = ((candidate, area), value);
            }
        }

        return nearest;
    }

    bool IsStraightWayFree(NavigationGraph graph, (Vector2 Point, int Area) start, Vector3 to)
    {
        var goal = new Vector2(to.X, to.Z);
        var area = StraightLine.Follow(graph, start.Area, start.Point, goal);
        return area >= 0 && Math.Abs(OnGround(graph, (goal, area)).Y - to.Y) < FloorHeight;
    }

    (Vector2 Point, int Area) NearestReachable(NavigationGraph graph, Vector3 goal)
    {
        var place = new Vector2(goal.X, goal.Z);
        var (nearest, least) = ((Point: place, Area: -1), float.PositiveInfinity);
        for (var i = 0; i < graph.AreaCount; i++)
        {
            ref readonly var area = ref graph.Areas[i];
            // Outlines without corners must be left out: Nearest returns the goal itself for them,
            // and distance 0 would win.
            if (area.Corners.Length == 0 || !links.WasReached(area.Island))
                continue;
            var candidate = PlanOutline.Nearest(area.Corners, place);
            var distance = Vector2.DistanceSquared(candidate, place);
            if (distance < least)
                (nearest, least) = ((candidate, i), distance);
        }

        return nearest;
    }

    /// <summary>
    /// The place needs an area of 0 or more. Parts of a cut piece take their heights from the whole
    /// piece.
    /// </summary>
    Vector3 OnGround(NavigationGraph graph, (Vector2 Point, int Area) place) => new(
        place.Point.X, mesh!.Pieces[graph.Areas[place.Area].Piece].HeightAt(place.Point), place.Point.Y);

    static bool IsFinite(Vector3 point) => float.IsFinite(point.X) && float.IsFinite(point.Y) && float.IsFinite(point.Z);
}
