/*
 * Turns the batches of a canvas into two flat lists when it is built, and AssertSame then compares
 * two such records entry by entry. The order of batches and corners therefore counts.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>What a canvas sends to the device: its draws in order, and every triangle that has an area.</summary>
internal sealed class DrawnCanvas
{
    readonly List<CanvasLook> looks = [];
    readonly List<(int Draw, Vector3 Position, Colour32 Colour, Vector4 Uv)> corners = [];

    public DrawnCanvas(Canvas canvas)
    {
        var mesh = canvas.Mesh.Stream;
        foreach (var (look, firstIndex, indexCount) in canvas.Mesh.Batches)
        {
            var indices = mesh.Indices.Slice(firstIndex, indexCount);
            // A triangle whose first two corners coincide is left out; the third corner is not
            // looked at.
            for (var i = 0; i < indexCount; i += 3)
                if (mesh.Vertices[indices[i]].Position != mesh.Vertices[indices[i + 1]].Position)
                    foreach (var index in indices.Slice(i, 3))
                        corners.Add((looks.Count, mesh[index].Position, mesh[index].Colour, mesh[index].Uv0));
            // Added after its corners, so looks.Count above is the index of the batch being read.
            looks.Add(look);
        }
    }

    public void AssertSame(DrawnCanvas other)
    {
        Assert.Equal(looks, other.looks);
        Assert.Equal(corners, other.corners);
    }
}
