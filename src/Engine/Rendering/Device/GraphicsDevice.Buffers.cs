using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    const uint CameraBlock = 0, LightsBlock = 1;

    /// <summary>What a mesh does not have reads as white, a normal toward the viewer, and zero.</summary>
    static readonly Vector4[] MissingValues = [Vector4.One, new(0, 0, -1, 0), default];

    uint missingBuffer;
    uint objectBuffer;
    uint cameraBuffer;
    uint lightsBuffer;
    LightValues lights;
    uint vertexArray;
    uint nothing;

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
        var missing = (1 << (int)VertexAttribute.Weights + 1) - 1;
        foreach (var channel in channels)
        {
            missing &= ~(1 << (int)channel.Attribute);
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

        gl.BindBuffer(BufferTargetARB.ArrayBuffer, missingBuffer);
        for (var attribute = VertexAttribute.Position; attribute <= VertexAttribute.Weights; attribute++)
            if ((missing >> (int)attribute & 1) != 0)
                SetMissing(attribute);
        return new GpuHandle(this, GpuKind.VertexArray, made);
    }

    /// <summary>Matrices and bones of the objects that are drawn next; shaders read them by number.</summary>
    public void SetObjects(ReadOnlySpan<Vector4> texels)
    {
        gl.BindBuffer(BufferTargetARB.TextureBuffer, objectBuffer);
        gl.BufferData(BufferTargetARB.TextureBuffer, RoomFor(texels.Length * sizeof(Vector4)), null, BufferUsageARB.StreamDraw);
        fixed (Vector4* start = texels)
            gl.BufferSubData(BufferTargetARB.TextureBuffer, 0, (nuint)(texels.Length * sizeof(Vector4)), start);
    }

    /// <summary>Matrices, light and fog of the camera that draws next.</summary>
    public void SetCamera(in CameraValues values)
    {
        gl.BindBuffer(BufferTargetARB.UniformBuffer, cameraBuffer);
        Fill(BufferTargetARB.UniformBuffer, MemoryMarshal.CreateReadOnlySpan(in values, 1), BufferUsageARB.StreamDraw);
    }

    /// <summary>Lamps and shadows of the camera that draws next.</summary>
    public void SetLights(in LightValues values)
    {
        ReadOnlySpan<LightValues> present = new(in lights), wanted = new(in values);
        if (MemoryMarshal.AsBytes(present).SequenceEqual(MemoryMarshal.AsBytes(wanted)))
            return;
        lights = values;
        gl.BindBuffer(BufferTargetARB.UniformBuffer, lightsBuffer);
        Fill(BufferTargetARB.UniformBuffer, wanted, BufferUsageARB.StreamDraw);
    }

    void PrepareBuffers()
    {
        lightsBuffer = gl.GenBuffer();
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, LightsBlock, lightsBuffer);
        Fill<LightValues>(BufferTargetARB.UniformBuffer, [lights], BufferUsageARB.StreamDraw);
        cameraBuffer = gl.GenBuffer();
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, CameraBlock, cameraBuffer);

        objectBuffer = gl.GenBuffer();
        SetObjects([Vector4.UnitX]);
        Activate(ObjectsUnit);
        gl.BindTexture(TextureTarget.TextureBuffer, gl.GenTexture());
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, objectBuffer);

        missingBuffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, missingBuffer);
        Fill<Vector4>(BufferTargetARB.ArrayBuffer, MissingValues, BufferUsageARB.StaticDraw);

        // One index, which only ends what came before.
        nothing = gl.GenVertexArray();
        BindVertexArray(nothing);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
        Fill<uint>(BufferTargetARB.ElementArrayBuffer, [uint.MaxValue], BufferUsageARB.StaticDraw);
        gl.PrimitiveRestartIndex(uint.MaxValue);
    }

    /// <summary>
    /// One value for all vertices. It comes from a buffer: the device's own constants are undefined after any draw that had
    /// the attribute.
    /// </summary>
    void SetMissing(VertexAttribute attribute)
    {
        const uint moreThanAnyDraw = 1 << 30;
        var number = (uint)attribute;
        var place = attribute switch
        {
            VertexAttribute.Colour => 0,
            VertexAttribute.Normal => 1,
            _ => 2,
        };
        var offset = (void*)(place * sizeof(Vector4));
        gl.EnableVertexAttribArray(number);
        if (attribute == VertexAttribute.Bones)
            gl.VertexAttribIPointer(number, 4, VertexAttribIType.UnsignedShort, (uint)sizeof(Vector4), offset);
        else
            gl.VertexAttribPointer(number, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Vector4), offset);
        gl.VertexAttribDivisor(number, moreThanAnyDraw);
    }

    /// <summary>
    /// Some drivers compile a shader again when a buffer's size is a power of two, or has no bit set in its second byte. None
    /// of these sizes is such.
    /// </summary>
    static nuint RoomFor(int bytes)
    {
        const int least = 0x300, step = 0x1000;
        return (nuint)(least + (long)Math.Max(bytes - least + step - 1, 0) / step * step);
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
