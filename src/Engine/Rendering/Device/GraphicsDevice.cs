using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Kelmo.Engine;

/// <summary>The only caller of OpenGL. Remembers the state it set, so setting it again costs nothing.</summary>
internal sealed unsafe partial class GraphicsDevice : IDisposable
{
    [ThreadStatic]
    static GraphicsDevice? current;

    readonly GL gl;
    readonly ConcurrentQueue<(GpuKind Kind, uint Id, long Size)> released = new();
    readonly bool takesWholeTextures;
    readonly bool canShadeSamples;
    readonly GarbageSearch search;
    long usedMemory;

    /// <param name="functionAddress">Finds an OpenGL function of the context that is current on this thread.</param>
    public GraphicsDevice(Func<string, nint> functionAddress)
    {
        gl = GL.GetApi(functionAddress);
        Name = gl.GetStringS(StringName.Renderer) ?? "";
        Vendor = gl.GetStringS(StringName.Vendor) ?? "";
        Version = gl.GetStringS(StringName.Version) ?? "";
        MaxTextureSize = gl.GetInteger(GetPName.MaxTextureSize);
        MaxCubeMapSize = gl.GetInteger(GetPName.MaxCubeMapTextureSize);
        MaxObjectTexels = gl.GetInteger((GetPName)GLEnum.MaxTextureBufferSize);
        search = new GarbageSearch(FindGarbage);
        canShadeSamples = gl.IsExtensionPresent("GL_ARB_sample_shading");
        takesWholeTextures = gl.IsExtensionPresent("GL_ARB_texture_storage");
        DrawsInMemory = Name.Contains("llvmpipe") || Name.Contains("softpipe");
        MostMemory = DrawsInMemory ? 1L << 30 : 4L << 30;
        if (DrawsInMemory)
            KeepFreedMemory();

        // The software rasteriser visits each texel along the slope: near a horizon that takes for ever.
        else if (gl.IsExtensionPresent("GL_EXT_texture_filter_anisotropic"))
            MaxAnisotropy = gl.GetInteger((GetPName)GLEnum.MaxTextureMaxAnisotropy);
        Prepare();
        current = this;
    }

    /// <summary>None on threads that cannot draw: the engine then runs without pictures.</summary>
    public static GraphicsDevice? Current => current;

    /// <summary>Longest side of a texture, also before there is a device.</summary>
    public static int LargestTexture => Current?.MaxTextureSize ?? 8192;

    public string Name { get; }
    public string Vendor { get; }
    public string Version { get; }

    /// <summary>The processor does it: what a graphics card hardly notices takes long.</summary>
    public bool DrawsInMemory { get; }

    /// <summary>Longest side of a texture in pixels.</summary>
    public int MaxTextureSize { get; }

    public int MaxCubeMapSize { get; }

    /// <summary>0 or 1 when textures cannot be read along their slope.</summary>
    public int MaxAnisotropy { get; }

    /// <summary>Most texels of four floats that the data of one camera's objects may take.</summary>
    public int MaxObjectTexels { get; }

    /// <summary>Bytes of all that is on the device.</summary>
    public long UsedMemory => Interlocked.Read(ref usedMemory);

    /// <summary>
    /// What textures may take of it: drivers end the program when there is no more. The software rasteriser's is the
    /// system's own.
    /// </summary>
    public long MostMemory { get; set; }

    /// <summary>Whether textures may take so many bytes more just now.</summary>
    public bool Fits(long bytes) => UsedMemory + bytes <= MostMemory;

    /// <summary>The same in the end: if need be, those that nobody holds any more go first.</summary>
    public bool HasRoom(long bytes)
    {
        if (Fits(bytes))
            return true;
        FreeReleased();
        return Fits(bytes) || (search.Run() && Fits(bytes));
    }

    /// <summary>Any thread.</summary>
    public void CountMemory(long change) => Interlocked.Add(ref usedMemory, change);

    /// <summary>Any thread. The object goes when <see cref="FreeReleased"/> runs next, and counts until then.</summary>
    public void Release(GpuKind kind, uint id, long size) => released.Enqueue((kind, id, size));

    /// <summary>What OpenGL refused since the last call; none when all went well.</summary>
    public string? TakeError()
    {
        var error = gl.GetError();
        return error == GLEnum.NoError ? null : error.ToString();
    }

    /// <summary>
    /// The software rasteriser draws several frames at once, each in some 20 MB of its own, and keeps textures in memory. That
    /// is slow when it is touched for the first time: another thread does that, before a frame has to.
    /// </summary>
    public Task TakeMemoryAhead(long size = 128 << 20)
    {
        if (!DrawsInMemory || !OperatingSystem.IsLinux())
            return Task.CompletedTask;
        var taken = (byte*)NativeMemory.Alloc((nuint)size);
        return Task.Run(() =>
        {
            for (var i = 0L; i < size; i += Environment.SystemPageSize)
                taken[i] = 0;
            NativeMemory.Free(taken);
        });
    }

    public void FreeReleased()
    {
        while (released.TryDequeue(out var entry))
        {
            CountMemory(-entry.Size);
            switch (entry.Kind)
            {
                case GpuKind.Texture:
                    ForgetTexture(entry.Id);
                    gl.DeleteTexture(entry.Id);
                    break;
                case GpuKind.Buffer:
                    gl.DeleteBuffer(entry.Id);
                    break;
                case GpuKind.VertexArray:
                    if (vertexArray == entry.Id)
                        vertexArray = 0;
                    gl.DeleteVertexArray(entry.Id);
                    break;
            }
        }
    }

    public void Dispose()
    {
        FreeReleased();
        if (current == this)
            current = null;
    }

    void FindGarbage()
    {
        ObjectMemory.FindGarbage();
        GC.WaitForPendingFinalizers();
        FreeReleased();
    }

    /// <summary>State that no pass changes.</summary>
    void Prepare()
    {
        // Rows of any width lie close together, also those whose pixels have three bytes.
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Enable(EnableCap.DepthTest);
        gl.Enable(EnableCap.TextureCubeMapSeamless);
        PrepareBuffers();
        PrepareShadows();
        ApplyAll(DrawState.Default);
    }

    /// <summary>
    /// The software rasteriser asks for large blocks each frame; giving them back to the system costs more than
    /// drawing.
    /// </summary>
    static void KeepFreedMemory()
    {
        if (!OperatingSystem.IsLinux())
            return;
        const int trimThreshold = -1, mapThreshold = -3;
        _ = SetAllocatorOption(mapThreshold, 1 << 30);
        _ = SetAllocatorOption(trimThreshold, int.MaxValue);
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    static extern int SetAllocatorOption(int option, int value);
}
