/*
 * Stores one attribute as raw bytes with the size of a single value, so the same class serves
 * vectors, colours and bone weights. Set replaces the content and marks it as old, As views it as
 * a type, and Describe lists where shaders find it in a vertex buffer.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>One value a vertex: all positions, all normals, and so on.</summary>
internal sealed class MeshChannel(VertexAttribute attribute)
{
    byte[] bytes = [];
    /// <summary>
    /// Starts at 1 so that Count can divide while the channel is empty.
    /// </summary>
    int stride = 1;

    /// <summary>Changed since it was last sent to graphics memory.</summary>
    public bool IsOld { get; set; }

    public int Count => bytes.Length / stride;

    public ReadOnlySpan<byte> Bytes => bytes;

    /// <summary>
    /// A view, not a copy. It is empty if the sizes differ: Vector2 values read as Vector4 give
    /// nothing.
    /// </summary>
    public Span<T> As<T>() where T : unmanaged =>
        Unsafe.SizeOf<T>() == stride ? MemoryMarshal.Cast<byte, T>(bytes.AsSpan()) : [];

    public void Set<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        var source = MemoryMarshal.AsBytes(values);
        stride = Unsafe.SizeOf<T>();
        if (bytes.Length == source.Length)
            source.CopyTo(bytes);
        else
            bytes = source.ToArray();
        IsOld = true;
    }

    public void CopyFrom(MeshChannel source) => (bytes, stride, IsOld) = ([.. source.bytes], source.stride, true);

    public void Describe(int offset, List<VertexChannel> into)
    {
        switch (attribute)
        {
            case VertexAttribute.Colour:
                into.Add(new VertexChannel(attribute, 4, VertexValue.Fraction, offset, stride));
                break;
            case VertexAttribute.Bones:
                into.Add(new VertexChannel(attribute, 4, VertexValue.Index, offset, stride));
                // The weights follow four 2-byte indices, thus 8 bytes further on.
                into.Add(new VertexChannel(VertexAttribute.Weights, 4, VertexValue.Number, offset + 4 * sizeof(ushort), stride));
                break;
            default:
                // A stride of 12 bytes gives 3 components.
                into.Add(new VertexChannel(attribute, stride / sizeof(float), VertexValue.Number, offset, stride));
                break;
        }
    }
}
