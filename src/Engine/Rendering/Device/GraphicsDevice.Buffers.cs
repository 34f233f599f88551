using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    const uint CameraBlock = 0;

    uint objectBuffer;
    uint cameraBuffer;
    uint vertexArray;

    public GpuHandle CreateBuffer() => new(this, GpuKind.Buffer, gl.GenBuffer());

    /// <param name="isStream">The data changes every frame or so.</param>
    public void SetBuffer<T>(GpuHandle buffer, ReadOnlySpan<T> data, bool isStream) where T : unmanaged
    {
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        Fill(BufferTargetARB.ArrayBuffer, data, isStream ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw);
        buffer.Size = (long)data.Length * sizeof(T);
    }

    /// <summary>Changes part of a buffer that holds enough already. Offset in bytes.</summary>
    public void ChangeBuffer<T>(GpuHandle buffer, int offset, ReadOnlySpan<T> data) where T : unmanaged
    {
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        fixed (T* start = data)
            gl.BufferSubData(BufferTargetARB.ArrayBuffer, offset, (nuint)(data.Length * sizeof(T)), start);
    }

    public GpuHandle CreateVertexArray(GpuHandle vertices, GpuHandle indices, ReadOnlySpan<VertexChannel> channels)
    {
        var made = gl.GenVertexArray();
        BindVertexArray(made);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Id);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Id);
        foreach (var channel in channels)
        {
            var number = (uint)channel.Attribute;
            var stride = (uint)channel.Stride;
            var offset = (void*)channel.Offset;
            gl.EnableVertexAttribArray(number);
            if (channel.Value == VertexValue.Index)
                gl.VertexAttribIPointer(number, channel.Count, VertexAttribIType.UnsignedShort, stride, offset);
            else if (channel.Value == VertexValue.Fraction)
                gl.VertexAttribPointer(number, channel.Count, VertexAttribPointerType.UnsignedByte, true, stride, offset);
            else
                gl.VertexAttribPointer(number, channel.Count, VertexAttribPointerType.Float, false, stride, offset);
        }

        return new GpuHandle(this, GpuKind.VertexArray, made);
    }

    /// <summary>Matrices and bones of the objects that are drawn next; shaders read them by number.</summary>
    public void SetObjects(ReadOnlySpan<Vector4> texels)
    {
        gl.BindBuffer(BufferTargetARB.TextureBuffer, objectBuffer);
        Fill(BufferTargetARB.TextureBuffer, texels, BufferUsageARB.StreamDraw);
    }

    /// <summary>Matrices, light and fog of the camera that draws next.</summary>
    public void SetCamera(in CameraValues values)
    {
        gl.BindBuffer(BufferTargetARB.UniformBuffer, cameraBuffer);
        Fill(BufferTargetARB.UniformBuffer, MemoryMarshal.CreateReadOnlySpan(in values, 1), BufferUsageARB.StreamDraw);
    }

    void PrepareBuffers()
    {
        cameraBuffer = gl.GenBuffer();
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, CameraBlock, cameraBuffer);

        objectBuffer = gl.GenBuffer();
        SetObjects([Vector4.UnitX]);
        Activate(ObjectsUnit);
        gl.BindTexture(TextureTarget.TextureBuffer, gl.GenTexture());
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, objectBuffer);

        // What a mesh does not have reads as white, a normal toward the viewer, and zero.
        gl.VertexAttrib4((uint)VertexAttribute.Colour, 1, 1, 1, 1);
        gl.VertexAttrib3((uint)VertexAttribute.Normal, 0, 0, -1);
        for (var attribute = VertexAttribute.Uv0; attribute <= VertexAttribute.Uv3; attribute++)
            gl.VertexAttrib4((uint)attribute, 0, 0, 0, 0);
    }

    void BindVertexArray(uint id)
    {
        if (vertexArray == id)
            return;
        vertexArray = id;
        gl.BindVertexArray(id);
    }

    void Fill<T>(BufferTargetARB target, ReadOnlySpan<T> data, BufferUsageARB usage) where T : unmanaged
    {
        fixed (T* start = data)
            gl.BufferData(target, (nuint)(data.Length * sizeof(T)), start, usage);
    }
}
