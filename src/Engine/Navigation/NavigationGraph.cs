/*
 * Holds areas, the seams where they touch and the links between them in arrays that refer to each
 * other by index; each area heads chains of seams and links that end with -1. Of builds a graph
 * from a mesh, and CopyFrom takes over another's areas and seams, which can then be closed, added
 * to and joined. Areas must exist before Join or AddLink names them. Run FindIslands after
 * changing areas or seams, as the methods that change them don't renumber islands.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Areas and what joins them, as the search for ways needs it.</summary>
internal sealed class NavigationGraph
{
    /// <summary>Shorter seams come from rounding.</summary>
    const float ShortestSeam = 0.001f;

    Area[] areas = [];
    Seam[] seams = [];
    LinkEntry[] links = [];
    int[] waiting = [];

    public int AreaCount { get; private set; }

    public int SeamCount { get; private set; }

    public int LinkCount { get; private set; }

    public int IslandCount { get; private set; }

    /// <summary>
    /// Growth replaces the array, so a span taken before AddArea or CopyFrom may show the old one.
    /// </summary>
    public Span<Area> Areas => areas.AsSpan(0, AreaCount);

    public Span<Seam> Seams => seams.AsSpan(0, SeamCount);

    public Span<LinkEntry> Links => links.AsSpan(0, LinkCount);

    /// <summary>With room at their ends.</summary>
    public Area[] AreaArray => areas;

    public Seam[] SeamArray => seams;

    public LinkEntry[] LinkArray => links;

    /// <summary>The areas are the mesh's pieces.</summary>
    public static NavigationGraph Of(NavigationMesh mesh)
    {
        var graph = new NavigationGraph();
        // Adding in order gives each area the number of its piece, by which the mesh's seams name
        // it.
        for (var i = 0; i < mesh.Pieces.Length; i++)
            graph.AddArea(i, mesh.Pieces[i].Corners);
        foreach (var seam in mesh.Seams)
            graph.Join(seam.First, seam.Second, seam.Left, seam.Right);
        graph.FindIslands();
        return graph;
    }

    public void CopyFrom(NavigationGraph other)
    {
        (AreaCount, SeamCount, LinkCount, IslandCount) = (0, 0, 0, other.IslandCount);
        Reserve(ref areas, other.AreaCount);
        Reserve(ref seams, other.SeamCount);
        (AreaCount, SeamCount) = (other.AreaCount, other.SeamCount);
        // Both graphs now share the Corners arrays. CloseArea swaps in an empty array instead of
        // changing the shared one.
        other.Areas.CopyTo(areas);
        other.Seams.CopyTo(seams);
        // The copied heads are indices into the other graph's links, which are not copied.
        foreach (ref var area in Areas)
            area.Links = -1;
    }

    public int AddArea(int piece, Vector2[] corners)
    {
        Reserve(ref areas, AreaCount + 1);
        var (top, bottom) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var corner in corners)
            (top, bottom) = (Math.Min(top, corner.Y), Math.Max(bottom, corner.Y));
        areas[AreaCount] = new Area
        {
            Piece = piece,
            Corners = corners,
            Top = top,
            Bottom = bottom,
            Above = -1,
            Below = -1,
            Links = -1,
        };
        return AreaCount++;
    }

    /// <summary>Nobody comes here any more.</summary>
    public void CloseArea(int area)
    {
        ref var closed = ref areas[area];
        closed.Corners = [];
        // Closed seams stay in the neighbours' chains, so indices hold; with Left equal to Right,
        // FindIslands passes over them. This area is the lower one of its Above seams, hence
        // NextOfBelow.
        for (var i = closed.Above; i >= 0; i = seams[i].NextOfBelow)
            (seams[i].Left, seams[i].Right) = (0, 0);
        for (var i = closed.Below; i >= 0; i = seams[i].NextOfAbove)
            (seams[i].Left, seams[i].Right) = (0, 0);
        (closed.Above, closed.Below) = (-1, -1);
    }

    /// <summary>Joins two areas where they touch between these ends.</summary>
    public void Join(int above, int below, float left, float right)
    {
        ref var first = ref areas[above];
        ref var second = ref areas[below];
        var z = first.Bottom;
        var (firstLeft, firstRight) = PlanOutline.EdgeAt(first.Corners, z);
        var (secondLeft, secondRight) = PlanOutline.EdgeAt(second.Corners, z);
        // Keeps only what both edges and the given ends share: edges 0 to 4 and 2 to 6 leave 2 to
        // 4.
        left = Math.Max(left, Math.Max(firstLeft, secondLeft));
        right = Math.Min(right, Math.Min(firstRight, secondRight));
        // The negated test also turns away NaN.
        if (!(right - left > ShortestSeam))
            return;

        Reserve(ref seams, SeamCount + 1);
        // An end turns where the two edges end apart or the given limit cuts them short; only when
        // both end exactly there do the slopes decide.
        seams[SeamCount] = new Seam
        {
            Z = z,
            Left = left,
            Right = right,
            Above = above,
            Below = below,
            NextOfAbove = first.Below,
            NextOfBelow = second.Above,
            TurnsLeft = firstLeft != secondLeft || left > firstLeft
                || PlanOutline.SlopeFrom(first.Corners, left, z) > PlanOutline.SlopeFrom(second.Corners, left, z),
            TurnsRight = firstRight != secondRight || right < firstRight
                || PlanOutline.SlopeFrom(first.Corners, right, z) < PlanOutline.SlopeFrom(second.Corners, right, z),
        };
        first.Below = second.Above = SeamCount++;
    }

    public void AddLink((Vector2 Point, int Area) start, (Vector2 Point, int Area) end, float cost)
    {
        Reserve(ref links, LinkCount + 1);
        // The new link goes to the head of its area's chain, with the old head as its Next.
        ref var next = ref areas[start.Area].Links;
        links[LinkCount] = new LinkEntry
        {
            Start = start.Point,
            StartArea = start.Area,
            End = end.Point,
            EndArea = end.Area,
            Cost = cost,
            Next = next,
        };
        next = LinkCount++;
    }

    public void ClearLinks()
    {
        // LinkCount must drop after this loop, because Links is cut to that length.
        foreach (ref readonly var link in Links)
            areas[link.StartArea].Links = -1;
        LinkCount = 0;
    }

    /// <summary>Numbers the areas by who can reach whom on foot.</summary>
    public void FindIslands()
    {
        // One place per area is enough, since Visit numbers an area before stacking it and skips
        // numbered ones.
        Reserve(ref waiting, AreaCount);
        foreach (ref var area in Areas)
            area.Island = -1;
        IslandCount = 0;
        // Each area still unnumbered starts an island; a closed one has no seams and gets its own.
        for (var i = 0; i < AreaCount; i++)
        {
            if (areas[i].Island >= 0)
                continue;
            var count = 0;
            Visit(i, ref count);
            while (count > 0)
            {
                ref var area = ref areas[waiting[--count]];
                for (var seam = area.Above; seam >= 0; seam = seams[seam].NextOfBelow)
                    if (seams[seam].Left < seams[seam].Right)
                        Visit(seams[seam].Above, ref count);
                for (var seam = area.Below; seam >= 0; seam = seams[seam].NextOfAbove)
                    if (seams[seam].Left < seams[seam].Right)
                        Visit(seams[seam].Below, ref count);
            }

            IslandCount++;
        }
    }

    void Visit(int area, ref int count)
    {
        if (areas[area].Island >= 0)
            return;
        areas[area].Island = IslandCount;
        waiting[count++] = area;
    }

    static void Reserve<T>(ref T[] items, int count)
    {
        // Doubling keeps copying rare when items come singly: lengths go 1, 2, 4.
        if (items.Length < count)
            Array.Resize(ref items, Math.Max(count, items.Length * 2));
    }
}
