using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>Makes a whole picture of one half or one quarter.</summary>
static class MirroredMesh
{
    /// <summary>Left to right, bottom to top, or both: the order of all effects that mirror.</summary>
    public static bool IsAlong(int direction, int axis) => direction == axis || direction == 2;

    /// <summary>Presses the mesh into the half at the lower end of each axis, then adds its mirror images.</summary>
    public static void Mirror(this VertexStream stream, Rect rect, int direction)
    {
        for (var axis = 0; axis < 2; axis++)
        {
            if (!IsAlong(direction, axis))
                continue;
            foreach (ref var vertex in stream.Vertices)
                vertex.Position[axis] = (rect.MinCorner[axis] + vertex.Position[axis]) * 0.5f;
            stream.AddImage(axis, rect.Centre[axis]);
        }
    }

    public static void AddImage(this VertexStream stream, int axis, float centre)
    {
        var (vertexCount, indexCount) = (stream.VertexCount, stream.IndexCount);
        for (var i = 0; i < vertexCount; i++)
        {
            var vertex = stream[i];
            vertex.Position[axis] = centre * 2 - vertex.Position[axis];
            stream.Add(vertex);
        }

        stream.AddTrianglesAgain(indexCount, vertexCount);
    }

    /// <summary>Appends the first triangles once more, with the vertices that lie further on by the shift.</summary>
    public static void AddTrianglesAgain(this VertexStream stream, int indexCount, int shift)
    {
        for (var i = 0; i < indexCount; i += 3)
            stream.AddTriangle(
                stream.Indices[i] + shift, stream.Indices[i + 1] + shift, stream.Indices[i + 2] + shift);
    }
}
