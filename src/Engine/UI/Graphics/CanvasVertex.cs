using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Matrix = System.Numerics.Matrix4x4;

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

    internal static void Copy(ReadOnlySpan<CanvasVertex> from, Span<CanvasVertex> to, in Matrix matrix)
    {
        if (matrix is { M11: 1, M22: 1, M33: 1, M12: 0, M13: 0, M21: 0, M23: 0, M31: 0, M32: 0 })
        {
            Move(from, to, matrix.Translation);
            return;
        }

        from.CopyTo(to);
        foreach (ref var vertex in to)
            vertex.Position = Vector3.Transform(vertex.Position, matrix);
    }

    /// <summary>Position and colour are added to as one; the colour's own bits are put back.</summary>
    static void Move(ReadOnlySpan<CanvasVertex> from, Span<CanvasVertex> to, Vector3 by)
    {
        var isPosition = Vector128.Create(-1, -1, -1, 0).AsSingle();
        var step = new Vector4(by, 0).AsVector128();
        to = to[..from.Length];
        for (var i = 0; i < from.Length; i++)
        {
            var vertex = from[i];
            ref var start = ref Unsafe.As<CanvasVertex, Vector128<float>>(ref vertex);
            start = Vector128.ConditionalSelect(isPosition, start + step, start);
            to[i] = vertex;
        }
    }

    /// <summary>Widens a box until it holds all vertices.</summary>
    internal static void Enclose(Span<CanvasVertex> vertices, ref Vector3 min, ref Vector3 max)
    {
        var (low, high) = (new Vector4(min, 0), new Vector4(max, 0));
        foreach (ref var vertex in vertices)
        {
            var start = Unsafe.As<CanvasVertex, Vector4>(ref vertex);
            (low, high) = (Vector4.MinNative(low, start), Vector4.MaxNative(high, start));
        }

        (min, max) = (low.AsVector3(), high.AsVector3());
    }
}
