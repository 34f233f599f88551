using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// The one vertex format of everything that is filled anew at run time: canvases, text, particles, lines, trails.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public struct StreamVertex
{
    const int Size = 80;

    internal static readonly VertexChannel[] Channels =
    [
        new(VertexAttribute.Position, 3, VertexValue.Number, 0, Size),
        new(VertexAttribute.Colour, 4, VertexValue.Fraction, 12, Size),
        new(VertexAttribute.Uv0, 4, VertexValue.Number, 16, Size),
        new(VertexAttribute.Uv1, 4, VertexValue.Number, 32, Size),
        new(VertexAttribute.Uv2, 4, VertexValue.Number, 48, Size),
        new(VertexAttribute.Uv3, 4, VertexValue.Number, 64, Size),
    ];

    public Vector3 Position;
    public Colour32 Colour;
    public Vector4 Uv0;
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;
}
