using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The one vertex of canvases, text, particles, lines and trails. Colour as <see cref="Colour32.Packed"/>.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
internal struct StreamVertex
{
    public const int Size = 80;

    public Vector3 Position;
    public uint Colour;
    public Vector4 Uv0;
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;

    public static readonly VertexChannel[] Channels =
    [
        new(VertexAttribute.Position, 3, VertexValue.Number, 0, Size),
        new(VertexAttribute.Colour, 4, VertexValue.Fraction, 12, Size),
        new(VertexAttribute.Uv0, 4, VertexValue.Number, 16, Size),
        new(VertexAttribute.Uv1, 4, VertexValue.Number, 32, Size),
        new(VertexAttribute.Uv2, 4, VertexValue.Number, 48, Size),
        new(VertexAttribute.Uv3, 4, VertexValue.Number, 64, Size),
    ];
}
