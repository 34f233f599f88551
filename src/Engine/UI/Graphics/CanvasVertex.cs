using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>What nearly all graphics need of a vertex: the rest is kept apart, see <see cref="ExtraUvs"/>.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct CanvasVertex
{
    internal const int Size = 32;

    internal static readonly VertexChannel[] Channels =
    [
        new(VertexAttribute.Position, 3, VertexValue.Number, 0, Size),
        new(VertexAttribute.Colour, 4, VertexValue.Fraction, 12, Size),
        new(VertexAttribute.Uv0, 4, VertexValue.Number, 16, Size),
    ];

    public Vector3 Position;
    public Colour32 Colour;
    public Vector4 Uv0;
}
