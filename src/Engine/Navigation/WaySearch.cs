using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Finds shortest ways at any angle. A node is the last turning point and the stretch of a seam that is seen from it;
/// its estimate is the shortest way over that stretch to the goal. Only corners of walls are turning points.
/// </summary>
internal sealed class WaySearch
{
    /// <summary>Estimates are stretched by this, which saves half of the nodes and costs no way more than it.</summary>
    const double Haste = 1.01;

    const double Tolerance = 1e-5;

    readonly NodeQueue queue = new();
    Turn[] turns = new Turn[256];
    Node[] nodes = new Node[1024];
    SeamState[] states = [];
    int[] linkTurns = [];
    int turnCount;
    int nodeCount;
    int searchNumber;

    Area[] areas = [];
    Seam[] seams = [];
    LinkEntry[] links = [];
    Vector2 goal;
    int goalArea;
    double haste;

    /// <summary>
    /// Fills in the corners, the ends included, each with the area where it lies. False when no way leads there.
    /// </summary>
    public bool Find(
        NavigationGraph graph, int startArea, Vector2 start, int endArea, Vector2 end,
        List<(Vector2 Point, int Area)> corners)
    {
        corners.Clear();
        (goal, goalArea) = (end, endArea);
        Prepare(graph);
        AddNode(AddTurn(start, -1, 0, startArea), startArea);
        while (queue.Count > 0)
        {
            ref readonly var node = ref nodes[queue.Take()];
            if (node.Area == goalArea)
            {
                Collect(node, corners);
                return true;
            }

            if (!IsOld(node))
                Expand(node);
        }

        return false;
    }

    void Prepare(NavigationGraph graph)
    {
        (areas, seams, links) = (graph.AreaArray, graph.SeamArray, graph.LinkArray);
        (turnCount, nodeCount) = (0, 0);
        searchNumber++;
        queue.Clear();
        if (states.Length < graph.SeamCount)
            states = new SeamState[seams.Length];
        if (linkTurns.Length < graph.LinkCount)
            linkTurns = new int[links.Length];
        linkTurns.AsSpan(0, graph.LinkCount).Fill(-1);

        // Where links cost less than their length, so may the whole way.
        haste = Haste;
        foreach (ref readonly var link in graph.Links)
            haste = Math.Min(haste, link.Cost * Haste);
    }

    void Expand(Node node)
    {
        ref readonly var area = ref areas[node.Area];
        if (node.Seam < 0 || Math.Abs(turns[node.Turn].Z - seams[node.Seam].Z) < Tolerance)
            Leave(node, area);
        else
            Cross(node, area);
        for (var i = area.Links; i >= 0; i = links[i].Next)
            TakeLink(node, i);
    }

    /// <summary>From a turn that lies in the area or on its edge, everything in the area is seen.</summary>
    void Leave(in Node node, in Area area)
    {
        for (var i = area.Above; i >= 0; i = seams[i].NextOfBelow)
            if (i != node.Seam)
                LeaveBy(node.Turn, i, seams[i].Above);
        for (var i = area.Below; i >= 0; i = seams[i].NextOfAbove)
            if (i != node.Seam)
                LeaveBy(node.Turn, i, seams[i].Below);
    }

    void LeaveBy(int turn, int number, int next)
    {
        ref readonly var seam = ref seams[number];
        var x = turns[turn].X;
        if (Math.Abs(turns[turn].Z - seam.Z) >= Tolerance || (x >= seam.Left - Tolerance && x <= seam.Right + Tolerance))
            AddNode(turn, number, next, seam.Left, seam.Right);
        else if (TurnTo(turn, number, isRight: x > seam.Right) is >= 0 and var corner)
            AddNode(corner, number, next, seam.Left, seam.Right);
    }

    /// <summary>The turn lies beyond the seam by which the area was entered.</summary>
    void Cross(in Node node, in Area area)
    {
        ref readonly var entry = ref seams[node.Seam];
        var isDown = entry.Below == node.Area;
        var (x, z) = (turns[node.Turn].X, turns[node.Turn].Z);
        var turnsLeft = entry.TurnsLeft && node.Left <= entry.Left + Tolerance;
        var turnsRight = entry.TurnsRight && node.Right >= entry.Right - Tolerance;
        var (atLeft, atRight) = (-1, -1);
        for (var i = isDown ? area.Below : area.Above; i >= 0;)
        {
            ref readonly var seam = ref seams[i];
            var next = isDown ? seam.Below : seam.Above;
            var scale = (seam.Z - z) / (entry.Z - z);
            var left = x + (node.Left - x) * scale;
            var right = x + (node.Right - x) * scale;
            AddNode(node.Turn, i, next, Math.Max(left, seam.Left), Math.Min(right, seam.Right));
            if (turnsLeft && seam.Left < left - Tolerance && TryTurn(node, isRight: false, ref atLeft))
                AddNode(atLeft, i, next, seam.Left, Math.Min(left, seam.Right));
            if (turnsRight && seam.Right > right + Tolerance && TryTurn(node, isRight: true, ref atRight))
                AddNode(atRight, i, next, Math.Max(right, seam.Left), seam.Right);
            i = isDown ? seam.NextOfAbove : seam.NextOfBelow;
        }

        // Back over the same line, round the wall that ends there.
        for (var i = isDown ? area.Above : area.Below; i >= 0;)
        {
            ref readonly var seam = ref seams[i];
            if (i != node.Seam)
            {
                var next = isDown ? seam.Above : seam.Below;
                if (seam.Left >= entry.Right && turnsRight && TryTurn(node, isRight: true, ref atRight))
                    LeaveBy(atRight, i, next);
                else if (seam.Right <= entry.Left && turnsLeft && TryTurn(node, isRight: false, ref atLeft))
                    LeaveBy(atLeft, i, next);
            }

            i = isDown ? seam.NextOfBelow : seam.NextOfAbove;
        }
    }

    void TakeLink(in Node node, int number)
    {
        ref readonly var link = ref links[number];
        var turn = node.Turn;
        if (node.Seam >= 0 && BendTo(node, link.Start) is { } bend)
            turn = AddTurn(bend, turn, turns[turn].Length + Distance(turns[turn], bend), node.Area);
        var length = turns[turn].Length + Distance(turns[turn], link.Start)
            + Vector2.Distance(link.Start, link.End) * link.Cost;
        if (linkTurns[number] is >= 0 and var known && turns[known].Length <= length + Tolerance)
            return;
        var start = AddTurn(link.Start, turn, length, node.Area);
        linkTurns[number] = AddTurn(link.End, start, length, link.EndArea);
        AddNode(linkTurns[number], link.EndArea);
    }

    /// <summary>
    /// Turns at an end of the seam that the node has come through, unless a shorter way to that corner is known.
    /// </summary>
    bool TryTurn(in Node node, bool isRight, ref int corner)
    {
        if (corner == -1)
            corner = TurnTo(node.Turn, node.Seam, isRight) is >= 0 and var turn ? turn : -2;
        return corner >= 0;
    }

    /// <summary>Less than 0 when a shorter way to that corner is known.</summary>
    int TurnTo(int before, int seam, bool isRight)
    {
        ref var end = ref isRight ? ref StateOf(seam).Right : ref StateOf(seam).Left;
        var point = new Vector2(isRight ? seams[seam].Right : seams[seam].Left, seams[seam].Z);
        var length = turns[before].Length + Distance(turns[before], point);
        if (length > end.Length + Tolerance)
            return -1;
        if (end.Turn >= 0 && length >= turns[end.Turn].Length - Tolerance)
            return end.Turn;
        end.Length = Math.Min(end.Length, length);
        end.Turn = AddTurn(point, before, length, seams[seam].Above);
        return end.Turn;
    }

    ref SeamState StateOf(int seam)
    {
        ref var state = ref states[seam];
        if (state.Search == searchNumber)
            return ref state;
        state = new SeamState
        {
            Search = searchNumber,
            Left = new SeamEnd { Length = double.PositiveInfinity, Turn = -1 },
            Right = new SeamEnd { Length = double.PositiveInfinity, Turn = -1 },
            PassedUp = -1,
            PassedDown = -1,
        };
        return ref state;
    }

    int AddTurn(Vector2 point, int before, double length, int area)
    {
        if (turnCount == turns.Length)
            Array.Resize(ref turns, turnCount * 2);
        turns[turnCount] = new Turn { X = point.X, Z = point.Y, Before = before, Length = length, Area = area };
        return turnCount++;
    }

    /// <summary>Stands in an area and has come by no seam.</summary>
    void AddNode(int turn, int area)
    {
        NewNode() = new Node { Turn = turn, Seam = -1, Area = area };
        queue.Add(nodeCount++, turns[turn].Length + Distance(turns[turn], goal) * haste);
    }

    void AddNode(int number, int seam, int area, double left, double right)
    {
        if (right - left <= Tolerance)
            return;
        ref readonly var turn = ref turns[number];
        ref var state = ref StateOf(seam);
        if (Math.Abs(turn.Z - seams[seam].Z) < Tolerance)
        {
            // Such a turn could circle round its own corner for ever.
            ref var passed = ref seams[seam].Below == area ? ref state.PassedDown : ref state.PassedUp;
            if (passed == number)
                return;
            passed = number;
        }

        ref readonly var through = ref seams[seam];
        var depth = through.Z - turn.Z;
        var lengthToLeft = turn.Length + Length(left - turn.X, depth);
        var lengthToRight = turn.Length + Length(right - turn.X, depth);
        if (left <= through.Left + Tolerance)
            state.Left.Length = Math.Min(state.Left.Length, lengthToLeft);
        if (right >= through.Right - Tolerance)
            state.Right.Length = Math.Min(state.Right.Length, lengthToRight);
        ref var node = ref NewNode();
        (node.Turn, node.Seam, node.Area) = (number, seam, area);
        (node.Left, node.Right) = (left, right);
        (node.LengthToLeft, node.LengthToRight) = (lengthToLeft, lengthToRight);
        if (!IsOld(node))
            queue.Add(nodeCount++, turn.Length + Estimate(turn, through.Z, left, right) * haste);
    }

    /// <summary>Counts when it is put into the queue.</summary>
    ref Node NewNode()
    {
        if (nodeCount == nodes.Length)
            Array.Resize(ref nodes, nodeCount * 2);
        return ref nodes[nodeCount];
    }

    /// <summary>
    /// Whoever goes to an end of the seam on the shortest way known, and from there along the seam, is everywhere
    /// sooner.
    /// </summary>
    bool IsOld(in Node node)
    {
        if (node.Seam < 0)
            return false;
        ref readonly var state = ref states[node.Seam];
        return node.LengthToRight > state.Left.Length + node.Right - seams[node.Seam].Left + Tolerance
            || node.LengthToLeft > state.Right.Length + seams[node.Seam].Right - node.Left + Tolerance;
    }

    /// <summary>
    /// The shortest way over the stretch to the goal. One on this side counts as mirrored on the line.
    /// </summary>
    double Estimate(in Turn turn, double z, double left, double right)
    {
        var depth = z - turn.Z;
        var goalZ = (goal.Y - z) * depth >= 0 ? goal.Y : 2 * z - goal.Y;
        var x = Math.Abs(depth) < Tolerance ? turn.X : turn.X + (goal.X - turn.X) * depth / (goalZ - turn.Z);
        if (x >= left && x <= right)
            return Length(goal.X - turn.X, goalZ - turn.Z);
        x = x < left ? left : right;
        return Length(x - turn.X, depth) + Length(goal.X - x, goalZ - z);
    }

    /// <summary>Where the way from the turn to a point of the node's area has to bend.</summary>
    Vector2? BendTo(in Node node, Vector2 point)
    {
        ref readonly var turn = ref turns[node.Turn];
        var z = seams[node.Seam].Z;
        var depth = z - turn.Z;
        if (Math.Abs(depth) < Tolerance)
            return null;
        var x = turn.X + (point.X - turn.X) * depth / (point.Y - turn.Z);
        return x < node.Left - Tolerance ? new Vector2((float)node.Left, z)
            : x > node.Right + Tolerance ? new Vector2((float)node.Right, z)
            : null;
    }

    void Collect(in Node last, List<(Vector2 Point, int Area)> corners)
    {
        corners.Add((goal, goalArea));
        if (last.Seam >= 0 && BendTo(last, goal) is { } bend)
            corners.Add((bend, last.Area));
        for (var i = last.Turn; i >= 0; i = turns[i].Before)
            corners.Add((new Vector2((float)turns[i].X, (float)turns[i].Z), turns[i].Area));
        corners.Reverse();
    }

    static double Distance(in Turn turn, Vector2 point) => Length(point.X - turn.X, point.Y - turn.Z);

    static double Length(double x, double z) => Math.Sqrt(x * x + z * z);

    struct Turn
    {
        public double X;
        public double Z;

        /// <summary>Of the way there.</summary>
        public double Length;

        public int Before;
        public int Area;
    }

    struct Node
    {
        public double Left;
        public double Right;
        public double LengthToLeft;
        public double LengthToRight;
        public int Turn;
        public int Seam;
        public int Area;
    }

    /// <summary>What the search knows of a seam; of use only when the number is the present search's.</summary>
    struct SeamState
    {
        public SeamEnd Left;
        public SeamEnd Right;
        public int Search;

        /// <summary>The last turns on the seam's own line that went through.</summary>
        public int PassedUp;
        public int PassedDown;
    }

    struct SeamEnd
    {
        /// <summary>Of the shortest way known.</summary>
        public double Length;

        /// <summary>Made when a way turns here, -1 before.</summary>
        public int Turn;
    }
}
