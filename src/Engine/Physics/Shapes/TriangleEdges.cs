using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The neighbour of each triangle across each of its edges AB, BC, CA.</summary>
internal sealed class TriangleEdges
{
    readonly int[] neighbours;

    public TriangleEdges(Triangle[] triangles)
    {
        neighbours = new int[triangles.Length * 3];
        Array.Fill(neighbours, -1);
        var open = new Dictionary<(Vector3, Vector3), int>(triangles.Length * 3);
        for (var i = 0; i < triangles.Length; i++)
        {
            ref readonly var triangle = ref triangles[i];
            Join(triangle.A, triangle.B, i * 3, open);
            Join(triangle.B, triangle.C, i * 3 + 1, open);
            Join(triangle.C, triangle.A, i * 3 + 2, open);
        }
    }

    /// <summary>-1 at the rim of the mesh.</summary>
    public int Across(int triangle, int edge) => neighbours[triangle * 3 + edge];

    /// <summary>Neighbours run along their common edge in opposite directions.</summary>
    void Join(Vector3 from, Vector3 to, int edge, Dictionary<(Vector3, Vector3), int> open)
    {
        if (open.Remove((to, from), out var other))
            (neighbours[edge], neighbours[other]) = (other / 3, edge / 3);
        else
            open[(from, to)] = edge;
    }
}
