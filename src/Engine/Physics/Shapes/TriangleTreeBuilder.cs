using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Halves a list of triangles again and again where the two boxes become smallest, and sorts it on the way.</summary>
internal sealed class TriangleTreeBuilder(Triangle[] triangles, int leafSize)
{
    public const int MostDepth = 64;

    const int Bins = 16;

    /// <summary>From here on the list is cut in the middle, which bounds the depth.</summary>
    const int CarefulDepth = 36;

    readonly List<TriangleNode> nodes = new(triangles.Length);
    readonly Vector3[] centres = Array.ConvertAll(triangles, static triangle => (triangle.Min + triangle.Max) / 2);

    public TriangleNode[] Build()
    {
        if (triangles.Length == 0)
            return [];
        nodes.Add(default);
        Fill(0, 0, triangles.Length, 0);
        return [.. nodes];
    }

    void Fill(int place, int first, int count, int depth)
    {
        var node = new TriangleNode { Min = new Vector3(float.MaxValue), Max = new Vector3(float.MinValue) };
        var (low, high) = (node.Min, node.Max);
        for (var i = first; i < first + count; i++)
        {
            node.Min = Vector3.Min(node.Min, triangles[i].Min);
            node.Max = Vector3.Max(node.Max, triangles[i].Max);
            (low, high) = (Vector3.Min(low, centres[i]), Vector3.Max(high, centres[i]));
        }

        if (count <= leafSize)
        {
            (node.First, node.Count) = (first, count);
            nodes[place] = node;
            return;
        }

        var size = high - low;
        var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        var left = depth < CarefulDepth && size[axis] > 0 ? Cut(first, count, axis, low[axis], size[axis]) : 0;
        if (left == 0 || left == count)
        {
            left = count / 2;
            Sort(first, count, axis);
        }

        (node.First, node.Axis) = (nodes.Count, axis);
        nodes[place] = node;
        nodes.Add(default);
        nodes.Add(default);
        Fill(node.First, first, left, depth + 1);
        Fill(node.First + 1, first + left, count - left, depth + 1);
    }

    /// <summary>Moves the triangles of the lower half to the front and gives their number.</summary>
    int Cut(int first, int count, int axis, float low, float size)
    {
        Span<int> counts = stackalloc int[Bins];
        Span<Vector3> mins = stackalloc Vector3[Bins], maxs = stackalloc Vector3[Bins];
        counts.Clear();
        mins.Fill(new Vector3(float.MaxValue));
        maxs.Fill(new Vector3(float.MinValue));
        var scale = Bins * 0.9999f / size;
        for (var i = first; i < first + count; i++)
        {
            var bin = (int)((centres[i][axis] - low) * scale);
            counts[bin]++;
            mins[bin] = Vector3.Min(mins[bin], triangles[i].Min);
            maxs[bin] = Vector3.Max(maxs[bin], triangles[i].Max);
        }

        var border = BestBorder(counts, mins, maxs);
        var end = first;
        for (var i = first; i < first + count; i++)
        {
            if ((int)((centres[i][axis] - low) * scale) >= border)
                continue;
            (triangles[i], triangles[end]) = (triangles[end], triangles[i]);
            (centres[i], centres[end]) = (centres[end], centres[i]);
            end++;
        }

        return end - first;
    }

    static int BestBorder(ReadOnlySpan<int> counts, ReadOnlySpan<Vector3> mins, ReadOnlySpan<Vector3> maxs)
    {
        Span<float> above = stackalloc float[Bins];
        var (min, max, number) = (new Vector3(float.MaxValue), new Vector3(float.MinValue), 0);
        for (var i = Bins - 1; i > 0; i--)
        {
            (min, max, number) = (Vector3.Min(min, mins[i]), Vector3.Max(max, maxs[i]), number + counts[i]);
            above[i] = number == 0 ? 0 : number * Surface(max - min);
        }

        var (best, border) = (float.PositiveInfinity, 1);
        (min, max, number) = (new Vector3(float.MaxValue), new Vector3(float.MinValue), 0);
        for (var i = 1; i < Bins; i++)
        {
            (min, max, number) = (Vector3.Min(min, mins[i - 1]), Vector3.Max(max, maxs[i - 1]), number + counts[i - 1]);
            var cost = (number == 0 ? 0 : number * Surface(max - min)) + above[i];
            if (cost < best)
                (best, border) = (cost, i);
        }

        return border;
    }

    static float Surface(Vector3 size) => size.X * size.Y + size.Y * size.Z + size.Z * size.X;

    void Sort(int first, int count, int axis)
    {
        var keys = new float[count];
        for (var i = 0; i < count; i++)
            keys[i] = centres[first + i][axis];
        keys.AsSpan().Sort(triangles.AsSpan(first, count));
        for (var i = first; i < first + count; i++)
            centres[i] = (triangles[i].Min + triangles[i].Max) / 2;
    }
}
