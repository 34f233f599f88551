using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>What nearly all graphics need of a vertex: the rest is kept apart, see <see cref="ExtraUvs"/>.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct CanvasVertex
{
    internal const int Size = 32;

    /// <summary>It begins like the renderer's own vertex.</summary>
    internal static readonly VertexChannel[] Channels =
        [.. StreamVertex.Channels[..3].Select(static channel => channel with { Stride = Size })];

    public Vector3 Position;
    public Colour32 Colour;
    public Vector4 Uv0;
}
