using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Finds shortest ways at any angle. A node is the last turning point and the stretch of a seam that is seen from it; its
/// estimate is the shortest way over that stretch to the goal. Only corners of walls are turning points.
/// </summary>
internal sealed class WaySearch
{
    /// <summary>Estimates are stretched by this, which saves half of the nodes and costs no way more than it.</summary>
    const double Haste = 1.01;

    const double Tolerance = 1e-5;

    readonly NodeQueue queue = new();
    Turn[] turns = new Turn[256];
    Node[] nodes = new Node[1024];
    int turnCount;
    int nodeCount;

    /// <summary>By seam end and by link: the turn that came there on the shortest way so far. Counts on from search to search.</summary>
    int[] turnAt = [];
    int[] linkTurnAt = [];

    /// <summary>By seam and direction: the last turn on the seam itself that went through.</summary>
    int[] passedBy = [];
    int firstTurn = 1;

    NavigationGraph graph = new();
    Vector2 goal;
    int goalArea;

    /// <summary>How many nodes the last search has looked at.</summary>
    public int Visited { get; private set; }

    /// <summary>Fills in the corners, the ends included, each with the area where it lies. False when no way leads there.</summary>
    public bool Find(
        NavigationGraph where, int startArea, Vector2 start, int endArea, Vector2 end, List<(Vector2 Point, int Area)> corners)
    {
        corners.Clear();
        (graph, goal, goalArea) = (where, end, endArea);
        Prepare();
        AddNode(AddTurn(start, -1, 0, startArea), -1, startArea, 0, 0);
        while (queue.Count > 0)
        {
            var number = queue.Take();
            var node = nodes[number];
            Visited++;
            if (node.Area == goalArea)
            {
                Collect(node, corners);
                return true;
            }

            if (!IsOld(turns[node.Turn], node.Turn))
                Expand(node);
        }

        return false;
    }

    void Prepare()
    {
        if (firstTurn > int.MaxValue / 2)
        {
            Array.Clear(turnAt);
            Array.Clear(linkTurnAt);
            Array.Clear(passedBy);
            (firstTurn, turnCount) = (1, 0);
        }

        firstTurn += turnCount;
        (turnCount, nodeCount, Visited) = (0, 0, 0);
        queue.Clear();
        Reserve(ref turnAt, graph.SeamCount * 2);
        Reserve(ref passedBy, graph.SeamCount * 2);
        Reserve(ref linkTurnAt, graph.LinkCount);
    }

    void Expand(in Node node)
    {
        ref readonly var area = ref graph.Areas[node.Area];
        if (node.Seam < 0 || Math.Abs(turns[node.Turn].Z - graph.Seams[node.Seam].Z) < Tolerance)
            Leave(node, area);
        else
            Cross(node, area);
        for (var i = area.Links; i >= 0; i = graph.Links[i].Next)
            TakeLink(node, i);
    }

    /// <summary>From a turn that lies in the area or on its edge, everything in the area is seen.</summary>
    void Leave(in Node node, in Area area)
    {
        for (var i = area.Above; i >= 0; i = graph.Seams[i].NextOfBelow)
            if (i != node.Seam)
                LeaveBy(node, i, graph.Seams[i].Above);
        for (var i = area.Below; i >= 0; i = graph.Seams[i].NextOfAbove)
            if (i != node.Seam)
                LeaveBy(node, i, graph.Seams[i].Below);
    }

    void LeaveBy(in Node node, int number, int next)
    {
        ref readonly var seam = ref graph.Seams[number];
        if (!(seam.Left < seam.Right))
            return;
        ref readonly var turn = ref turns[node.Turn];
        var isOnLine = Math.Abs(turn.Z - seam.Z) < Tolerance;
        if (isOnLine && turn.X < seam.Left - Tolerance)
            TurnAt(node.Turn, number, isRight: false, next, seam.Left, seam.Right);
        else if (isOnLine && turn.X > seam.Right + Tolerance)
            TurnAt(node.Turn, number, isRight: true, next, seam.Left, seam.Right);
        else
            AddNode(node.Turn, number, next, seam.Left, seam.Right);
    }

    /// <summary>The turn lies beyond the seam by which the area was entered.</summary>
    void Cross(in Node node, in Area area)
    {
        ref readonly var entry = ref graph.Seams[node.Seam];
        var isDown = entry.Below == node.Area;
        var turn = turns[node.Turn];
        var turnsLeft = entry.TurnsLeft && node.Left <= entry.Left + Tolerance;
        var turnsRight = entry.TurnsRight && node.Right >= entry.Right - Tolerance;
        for (var i = isDown ? area.Below : area.Above; i >= 0;)
        {
            ref readonly var seam = ref graph.Seams[i];
            var next = isDown ? seam.Below : seam.Above;
            if (seam.Left < seam.Right)
            {
                var scale = (seam.Z - turn.Z) / (entry.Z - turn.Z);
                var left = turn.X + (node.Left - turn.X) * scale;
                var right = turn.X + (node.Right - turn.X) * scale;
                if (Math.Min(right, seam.Right) - Math.Max(left, seam.Left) > Tolerance)
                    AddNode(node.Turn, i, next, Math.Max(left, seam.Left), Math.Min(right, seam.Right));
                if (turnsLeft && seam.Left < left - Tolerance)
                    TurnAt(node.Turn, node.Seam, isRight: false, next, seam.Left, Math.Min(left, seam.Right), i);
                if (turnsRight && seam.Right > right + Tolerance)
                    TurnAt(node.Turn, node.Seam, isRight: true, next, Math.Max(right, seam.Left), seam.Right, i);
            }

            i = isDown ? seam.NextOfAbove : seam.NextOfBelow;
        }

        // Back over the same line, round the wall that ends there.
        for (var i = isDown ? area.Above : area.Below; i >= 0;)
        {
            ref readonly var seam = ref graph.Seams[i];
            if (i != node.Seam && seam.Left < seam.Right)
            {
                var isRight = seam.Left >= entry.Right;
                if (isRight ? turnsRight : turnsLeft)
                {
                    var corner = TurnTo(node.Turn, node.Seam, isRight);
                    if (corner >= 0)
                        TurnAt(corner, i, !isRight, isDown ? seam.Above : seam.Below, seam.Left, seam.Right);
                }
            }

            i = isDown ? seam.NextOfBelow : seam.NextOfAbove;
        }
    }

    void TakeLink(in Node node, int number)
    {
        ref readonly var link = ref graph.Links[number];
        var turn = node.Turn;
        if (node.Seam >= 0 && BendTo(node, link.Start) is { } bend)
            turn = AddTurn(bend, turn, turns[turn].Length + Distance(turns[turn], bend), node.Area);
        var length = turns[turn].Length + Distance(turns[turn], link.Start)
            + Vector2.Distance(link.Start, link.End) * link.Cost;
        if (Known(linkTurnAt[number]) is var known and >= 0 && turns[known].Length <= length + Tolerance)
            return;
        var start = AddTurn(link.Start, turn, length, node.Area);
        var end = AddTurn(link.End, start, length, link.EndArea);
        linkTurnAt[number] = firstTurn + end;
        AddNode(end, -1, link.EndArea, 0, 0);
    }

    /// <summary>Turns at the end of a seam and goes on through another one, or the same.</summary>
    void TurnAt(int before, int seam, bool isRight, int next, double left, double right, int through = -1)
    {
        var turn = TurnTo(before, seam, isRight);
        if (turn >= 0)
            AddNode(turn, through < 0 ? seam : through, next, left, right);
    }

    /// <summary>Less than 0 when a shorter way to that corner is known.</summary>
    int TurnTo(int before, int seam, bool isRight)
    {
        ref readonly var corner = ref graph.Seams[seam];
        var point = new Vector2(isRight ? corner.Right : corner.Left, corner.Z);
        var length = turns[before].Length + Distance(turns[before], point);
        ref var at = ref turnAt[seam * 2 + (isRight ? 1 : 0)];
        var known = Known(at);
        if (known >= 0 && turns[known].Length <= length + Tolerance)
            return turns[known].Length >= length - Tolerance ? known : -1;
        var turn = AddTurn(point, before, length, corner.Above);
        turns[turn].Corner = seam * 2 + (isRight ? 1 : 0);
        at = firstTurn + turn;
        return turn;
    }

    int Known(int mark) => mark >= firstTurn ? mark - firstTurn : -1;

    bool IsOld(in Turn turn, int number) => turn.Corner >= 0 && turnAt[turn.Corner] != firstTurn + number;

    int AddTurn(Vector2 point, int before, double length, int area)
    {
        if (turnCount == turns.Length)
            Array.Resize(ref turns, turnCount * 2);
        turns[turnCount] = new Turn { X = point.X, Z = point.Y, Before = before, Length = length, Area = area, Corner = -1 };
        return turnCount++;
    }

    void AddNode(int turn, int seam, int area, double left, double right)
    {
        var estimate = 0.0;
        if (seam < 0)
        {
            estimate = Distance(turns[turn], goal);
        }
        else
        {
            ref readonly var through = ref graph.Seams[seam];
            if (Math.Abs(turns[turn].Z - through.Z) < Tolerance)
            {
                // Such a turn could circle round its own corner for ever.
                ref var passed = ref passedBy[seam * 2 + (through.Below == area ? 1 : 0)];
                if (passed == firstTurn + turn)
                    return;
                passed = firstTurn + turn;
            }

            estimate = Estimate(turns[turn], through.Z, left, right);
        }

        if (nodeCount == nodes.Length)
            Array.Resize(ref nodes, nodeCount * 2);
        nodes[nodeCount] = new Node { Turn = turn, Seam = seam, Area = area, Left = left, Right = right };
        queue.Add(nodeCount++, turns[turn].Length + estimate * Haste);
    }

    /// <summary>The shortest way over the stretch to the goal. One on this side counts as mirrored on the line.</summary>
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
        var z = graph.Seams[node.Seam].Z;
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

    static void Reserve(ref int[] marks, int count)
    {
        if (marks.Length < count)
            Array.Resize(ref marks, Math.Max(count, marks.Length * 2));
    }

    struct Turn
    {
        public double X;
        public double Z;
        public double Length;
        public int Before;
        public int Area;

        /// <summary>Its place among the seams' ends; -1 for the start and for links.</summary>
        public int Corner;
    }

    struct Node
    {
        public double Left;
        public double Right;
        public int Turn;
        public int Seam;
        public int Area;
    }
}
