/*
 * Keeps a graph of the ground with the boxes taken out. Adding or removing a box changes the
 * CutPiece of each piece it touches and marks the graph old; Refresh then rebuilds it from the
 * mesh's own graph. AreasOf gives numbers from the last build, so Refresh has to come before it.
 * Boxes outlast a change of ground, and Enter applies them to the new one.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The boxes of a scene and what they leave of its ground, worked out when somebody asks.</summary>
internal sealed class ObstacleCuts
{
    readonly Dictionary<NavigationBox, int> boxes = [];
    readonly SortedDictionary<int, CutPiece> cut = [];
    readonly NavigationGraph graph = new();
    readonly List<int> touched = [];
    NavigationMesh? mesh;
    bool isOld;

    public void Enter(NavigationMesh? ground)
    {
        mesh = ground;
        isOld = true;
        cut.Clear();
        foreach (var box in boxes.Keys)
            Take(box);
    }

    public void Add(in NavigationBox box)
    {
        // Equal boxes are counted, and only the first cuts: two Adds give 1 and 2, and only the
        // second Remove brings the ground back.
        if (++CollectionsMarshal.GetValueRefOrAddDefault(boxes, box, out _) == 1)
            Take(box);
    }

    public void Remove(in NavigationBox box)
    {
        if (--CollectionsMarshal.GetValueRefOrAddDefault(boxes, box, out _) > 0)
            return;
        boxes.Remove(box);
        // Finds the same pieces as when the box was added, so each Remove needs an earlier Add;
        // cut[number] relies on it.
        foreach (var number in Touched(box))
        {
            var piece = cut[number];
            piece.Remove(box);
            if (piece.IsWhole)
                cut.Remove(number);
        }
    }

    /// <summary>True when the ground has changed since the last call.</summary>
    public bool Refresh(out NavigationGraph current)
    {
        // Without cuts the mesh's own graph serves as it is. Otherwise the same graph object is
        // refilled, so area numbers kept from before a rebuild no longer hold.
        current = cut.Count == 0 ? mesh!.Graph : graph;
        if (!isOld)
            return false;
        isOld = false;
        if (cut.Count > 0)
            Build();
        return true;
    }

    /// <summary>The areas that are left of a piece: the first, and how many.</summary>
    public (int First, int Count) AreasOf(int piece) =>
        cut.Count > 0 && cut.TryGetValue(piece, out var parts) ? (parts.FirstArea, parts.Parts.Count) : (piece, 1);

    void Take(in NavigationBox box)
    {
        foreach (var number in Touched(box))
        {
            if (!cut.TryGetValue(number, out var piece))
                cut.Add(number, piece = new CutPiece(mesh!.Pieces[number]));
            piece.Add(box);
        }
    }

    /// <summary>
    /// The box comes by value because a lambda cannot capture an in parameter. The list returned is
    /// shared, so the next call overwrites it.
    /// </summary>
    List<int> Touched(NavigationBox box)
    {
        touched.Clear();
        if (mesh == null)
            return touched;
        mesh.Grid.Collect(box.Borders, touched);
        touched.RemoveAll(number => !box.Takes(mesh.Pieces[number]));
        isOld |= touched.Count > 0;
        return touched;
    }

    void Build()
    {
        graph.CopyFrom(mesh!.Graph);
        foreach (var (number, piece) in cut)
        {
            // Whole pieces keep their numbers, and parts are appended in one run. With 10 pieces,
            // cutting piece 3 into four parts closes area 3 and adds 10 to 13.
            graph.CloseArea(number);
            piece.FirstArea = graph.AreaCount;
            foreach (var part in piece.Parts)
                graph.AddArea(number, part);
            JoinParts(piece);
        }

        // A second pass, since joining two cut neighbours needs FirstArea of both. A seam between
        // them is joined from the upper one only, which the ContainsKey test below ensures;
        // otherwise it would be joined twice.
        foreach (var number in cut.Keys)
        {
            ref readonly var whole = ref mesh.Graph.Areas[number];
            for (var i = whole.Below; i >= 0; i = mesh.Graph.Seams[i].NextOfAbove)
                JoinNeighbours(mesh.Graph.Seams[i]);
            for (var i = whole.Above; i >= 0; i = mesh.Graph.Seams[i].NextOfBelow)
                if (!cut.ContainsKey(mesh.Graph.Seams[i].Above))
                    JoinNeighbours(mesh.Graph.Seams[i]);
        }

        graph.FindIslands();
    }

    /// <summary>Parts come in order of z, so those that touch are not far from each other.</summary>
    void JoinParts(CutPiece piece)
    {
        var last = piece.FirstArea + piece.Parts.Count;
        for (var above = piece.FirstArea; above < last; above++)
        {
            var bottom = graph.Areas[above].Bottom;
            for (var below = above + 1; below < last && graph.Areas[below].Top <= bottom; below++)
                if (graph.Areas[below].Top == bottom)
                    graph.Join(above, below, float.NegativeInfinity, float.PositiveInfinity);
        }
    }

    void JoinNeighbours(in Seam seam)
    {
        var (firstAbove, countAbove) = AreasOf(seam.Above);
        var (firstBelow, countBelow) = AreasOf(seam.Below);
        for (var above = firstAbove; above < firstAbove + countAbove; above++)
        {
            // Parts that end at a box before the seam do not reach the neighbour. Exact comparison
            // works for whole pieces because the mesh demands equal borders.
            if (graph.Areas[above].Bottom != seam.Z)
                continue;
            for (var below = firstBelow; below < firstBelow + countBelow && graph.Areas[below].Top <= seam.Z; below++)
                if (graph.Areas[below].Top == seam.Z)
                    graph.Join(above, below, seam.Left, seam.Right);
        }
    }
}
