using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Makes the ground on which people can walk in a scene.</summary>
internal sealed class GroundMesh
{
    /// <summary>As much land at once as memory allows anywhere.</summary>
    const int CellsAtOnce = 1 << 21;

    /// <summary>Strips keep the heights of their cells until they end: so many at once, on each floor.</summary>
    const int MostInStrips = 1 << 25;

    /// <summary>In cells. What lies beyond may still be an edge or a wall for the land.</summary>
    const int Margin = 6;

    readonly List<NavigationPiece> pieces = [];
    readonly List<NavigationSeam> seams = [];
    readonly List<bool> areCovered = [];
    readonly List<(Strip Above, Strip Below, int Left, int Right)> contacts = [];
    readonly StripCutter cutter;
    readonly int longestStrip;

    GroundMesh(int width)
    {
        cutter = new StripCutter(pieces, seams, areCovered);
        longestStrip = MostInStrips / width;
    }

    /// <param name="land">The cells to look at.</param>
    /// <param name="isBlocked">Asked for the column and row of a cell.</param>
    public static NavigationMesh Make(SceneShape shape, CellRect land, Func<int, int, bool> isBlocked)
    {
        var ground = new GroundMesh(land.Width);
        List<Run> last = [];
        FloorGrid? grid = null;
        var depth = CellsAtOnce / land.Width + 1;
        for (var top = land.Top; top < land.Bottom; top += depth)
        {
            var bottom = Math.Min(top + depth, land.Bottom);
            grid = new FloorGrid(
                new CellRect(land.Left - Margin, top - Margin, land.Right + Margin, bottom + Margin), shape, grid);
            for (var row = top; row < bottom; row++)
                last = ground.AddRow(row, last, grid.RunsIn(row, isBlocked, land.Left, land.Right));
        }

        ground.AddRow(land.Bottom, last, []);
        foreach (var (above, below, left, right) in ground.contacts)
            ground.seams.Add(new NavigationSeam(
                above.LastPiece, below.FirstPiece, CellRect.Line(left), CellRect.Line(right)));
        return ground.WithoutCoveredIslands();
    }

    /// <summary>A strip goes on where one run meets one other with its whole width, and ends everywhere else, or when it is long.</summary>
    List<Run> AddRow(int row, List<Run> last, List<Run> runs)
    {
        var found = (from above in last
                     from below in runs
                     from contact in above.ContactsWith(below)
                     select (Above: above, Below: below, contact.Left, contact.Right)).ToList();
        foreach (var (above, below, left, right) in found)
        {
            if (above.Strip!.Runs.Count < longestStrip
                && left == Math.Max(above.Left, below.Left) && right == Math.Min(above.Right, below.Right)
                && found.Count(other => other.Above == above) == 1 && found.Count(other => other.Below == below) == 1)
                below.Strip = above.Strip;
        }

        foreach (var run in runs)
        {
            run.Strip ??= new Strip(row);
            run.Strip.Runs.Add(run);
        }

        foreach (var run in last)
            if (run.Strip!.Bottom == row)
                cutter.Cut(run.Strip);
        foreach (var (above, below, left, right) in found)
            if (above.Strip != below.Strip)
                contacts.Add((above.Strip!, below.Strip!, left, right));
        return runs;
    }

    /// <summary>
    /// Ground that lies wholly under other ground, such as the bed of a pond under a bridge, is of use to nobody.
    /// </summary>
    NavigationMesh WithoutCoveredIslands()
    {
        var mesh = new NavigationMesh([.. pieces], [.. seams]);
        var isOpen = new bool[mesh.Graph.IslandCount];
        for (var i = 0; i < pieces.Count; i++)
            isOpen[mesh.Graph.Areas[i].Island] |= !areCovered[i];
        if (!isOpen.Contains(false))
            return mesh;

        var numbers = new int[pieces.Count];
        var kept = new List<NavigationPiece>();
        for (var i = 0; i < pieces.Count; i++)
        {
            numbers[i] = isOpen[mesh.Graph.Areas[i].Island] ? kept.Count : -1;
            if (numbers[i] >= 0)
                kept.Add(pieces[i]);
        }

        var joined = seams.FindAll(seam => numbers[seam.First] >= 0).ConvertAll(
            seam => seam with { First = numbers[seam.First], Second = numbers[seam.Second] });
        return new NavigationMesh([.. kept], [.. joined]);
    }
}
