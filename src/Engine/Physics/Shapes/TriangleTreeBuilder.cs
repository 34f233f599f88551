/*
 * Builds the box tree over a triangle array and reorders that array in place, so that a leaf can
 * name its triangles by a first index and a count. Build makes one box per triangle, and Fill
 * recursively splits ranges of these boxes, not the triangles. Cut picks a split by estimated
 * cost; where it cannot divide a range, or the tree is already deep, Fill sorts and halves
 * instead. The triangles follow their boxes once all nodes exist.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>
/// Halves a list of triangles again and again where the two boxes become smallest, and sorts it on the way. Scenes wait
/// for this while it runs for the first time, so it is compiled with care at once.
/// </summary>
internal sealed class TriangleTreeBuilder(Triangle[] triangles, int leafSize)
{
    /// <summary>
    /// Sizes the stacks with which TriangleTree walks the nodes. Halving from CarefulDepth on keeps
    /// below it: a million triangles left at depth 36 need 18 more levels to reach leaves of 4,
    /// which makes 54.
    /// </summary>
    public const int MostDepth = 64;

    const int Bins = 16;

    /// <summary>From here on the list is cut in the middle, which bounds the depth.</summary>
    const int CarefulDepth = 36;

    /// <summary>
    /// Starting values for a box that holds nothing yet: the first Min and Max replace them.
    /// </summary>
    static readonly Vector3 Least = new(float.MinValue), Most = new(float.MaxValue);

    readonly List<TriangleNode> nodes = new(triangles.Length);
    readonly Box[] boxes = new Box[triangles.Length];

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public TriangleNode[] Build()
    {
        if (triangles.Length == 0)
            return [];
        for (var i = 0; i < boxes.Length; i++)
            boxes[i] = new Box { Min = triangles[i].Min, Max = triangles[i].Max, Triangle = i };
        nodes.Add(default);
        Fill(0, 0, triangles.Length, 0);
        // ConvertAll finishes a full copy before anything is written back, so no triangle is
        // overwritten while still needed.
        Array.ConvertAll(boxes, box => triangles[box.Triangle]).CopyTo(triangles, 0);
        return [.. nodes];
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Fill(int place, int first, int count, int depth)
    {
        // The node's box encloses whole triangles, while low and high span just their centres, by
        // which the range is split.
        var node = new TriangleNode { Min = Most, Max = Least };
        var (low, high) = (Most, Least);
        foreach (ref readonly var box in boxes.AsSpan(first, count))
        {
            node.Min = Vector3.Min(node.Min, box.Min);
            node.Max = Vector3.Max(node.Max, box.Max);
            low = Vector3.Min(low, box.Centre);
            high = Vector3.Max(high, box.Centre);
        }

        if (count <= leafSize)
        {
            (node.First, node.Count) = (first, count);
            nodes[place] = node;
            return;
        }

        var size = high - low;
        var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        // A size of 0 means that all centres coincide; Cut would divide by it.
        var left = depth < CarefulDepth && size[axis] > 0
            ? Cut(boxes.AsSpan(first, count), axis, low[axis], size[axis])
            : 0;
        if (left == 0 || left == count)
        {
            left = count / 2;
            Sort(boxes.AsSpan(first, count), axis);
        }

        (node.First, node.Axis) = (nodes.Count, axis);
        nodes[place] = node;
        // Both halves get their slots before either is filled. Filling the first adds its own
        // descendants, which would otherwise come between the two, and a node stores the index of
        // the first alone.
        nodes.Add(default);
        nodes.Add(default);
        Fill(node.First, first, left, depth + 1);
        Fill(node.First + 1, first + left, count - left, depth + 1);
    }

    /// <summary>Moves the boxes of the lower half to the front and gives their number.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static int Cut(Span<Box> boxes, int axis, float low, float size)
    {
        Span<int> counts = stackalloc int[Bins];
        Span<Vector3> mins = stackalloc Vector3[Bins], maxs = stackalloc Vector3[Bins];
        counts.Clear();
        mins.Fill(Most);
        maxs.Fill(Least);
        // Slightly less than 16 bins, so that the highest centre lands at 15.998 and thus in bin
        // 15, not in a bin 16 that does not exist.
        var scale = Bins * 0.9999f / size;
        foreach (ref readonly var box in boxes)
        {
            var bin = (int)((box.Centre[axis] - low) * scale);
            counts[bin]++;
            mins[bin] = Vector3.Min(mins[bin], box.Min);
            maxs[bin] = Vector3.Max(maxs[bin], box.Max);
        }

        var border = BestBorder(counts, mins, maxs);
        var end = 0;
        // Must compute the bin exactly as above, or boxes could land on another side than the one
        // the costs were counted for. Everything before end belongs to the lower half.
        for (var i = 0; i < boxes.Length; i++)
            if ((int)((boxes[i].Centre[axis] - low) * scale) < border)
                (boxes[i], boxes[end]) = (boxes[end++], boxes[i]);
        return end;
    }

    static void Sort(Span<Box> boxes, int axis) => boxes.Sort((a, b) => a.Centre[axis].CompareTo(b.Centre[axis]));

    static int BestBorder(ReadOnlySpan<int> counts, ReadOnlySpan<Vector3> mins, ReadOnlySpan<Vector3> maxs)
    {
        Span<float> above = stackalloc float[Bins];
        var (min, max, number) = (Most, Least, 0);
        for (var i = Bins - 1; i > 0; i--)
        {
            (min, max, number) = (Vector3.Min(min, mins[i]), Vector3.Max(max, maxs[i]), number + counts[i]);
            // The cost of bins i and up. With no boxes the size is infinite, and 0 times that
            // would be NaN, hence the separate 0.
            above[i] = number == 0 ? 0 : number * Surface(max - min);
        }

        var (best, border) = (float.PositiveInfinity, 1);
        (min, max, number) = (Most, Least, 0);
        for (var i = 1; i < Bins; i++)
        {
            (min, max, number) = (Vector3.Min(min, mins[i - 1]), Vector3.Max(max, maxs[i - 1]), number + counts[i - 1]);
            var cost = (number == 0 ? 0 : number * Surface(max - min)) + above[i];
            // On equal costs the lower border stays.
            if (cost < best)
                (best, border) = (cost, i);
        }

        return border;
    }

    /// <summary>
    /// Half the surface of a box, enough to compare costs: 1 by 2 by 3 gives 11 of 22.
    /// </summary>
    static float Surface(Vector3 size) => size.X * size.Y + size.Y * size.Z + size.Z * size.X;

    struct Box
    {
        public Vector3 Min;
        /// <summary>
        /// Remembers the triangle's index from before the sorting, by which Build reorders the
        /// array at the end.
        /// </summary>
        public int Triangle;
        public Vector3 Max;

        /// <summary>Twice as far out as the middle, which makes no difference to an order.</summary>
        public readonly Vector3 Centre => Min + Max;
    }
}
