/*
 * Serves OpenGL functions by name without a driver. FunctionAddress gives the calls whose results
 * matter a small method of their own and sends other names to Nothing. ShaderSource collects
 * uniform declarations in Declared, which GetValue and GetActiveUniform report whatever program id
 * they are given. A program must therefore be created before its sources arrive, and queried
 * before the next one is created.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Kelmo.Engine;

/// <summary>
/// Functions of an OpenGL that draws nothing and takes no time: what remains of a frame is the engine's own share.
/// </summary>
internal static unsafe partial class NullOpenGl
{
    /// <summary>
    /// Not freed here, because GetString hands out this very pointer for whatever is asked.
    /// </summary>
    static readonly nint Name = Marshal.StringToCoTaskMemUTF8("null");

    /// <summary>What the sources of the program in the making declare, so that values are looked up as usual.</summary>
    static readonly List<(string Name, UniformType Type)> Declared = [];

    /// <summary>
    /// One counter for all kinds of objects. It is raised before use, so ids begin at 1 and not at
    /// 0, which OpenGL keeps for no object.
    /// </summary>
    static int lastId;

    public static nint FunctionAddress(string name) => name switch
    {
        "glGetString" => (nint)(delegate* unmanaged[Cdecl]<uint, nint>)&GetString,
        "glCreateShader" => (nint)(delegate* unmanaged[Cdecl]<uint, uint>)&CreateShader,
        "glCreateProgram" => (nint)(delegate* unmanaged[Cdecl]<uint>)&CreateProgram,
        "glShaderSource" => (nint)(delegate* unmanaged[Cdecl]<uint, int, byte**, int*, void>)&ShaderSource,
        "glGetIntegerv" => (nint)(delegate* unmanaged[Cdecl]<GLEnum, int*, void>)&GetInteger,
        "glGetShaderiv" or "glGetProgramiv" => (nint)(delegate* unmanaged[Cdecl]<uint, GLEnum, int*, void>)&GetValue,
        "glGetActiveUniform" =>
            (nint)(delegate* unmanaged[Cdecl]<uint, uint, int, int*, int*, UniformType*, byte*, void>)&GetActiveUniform,
        "glGenTextures" or "glGenBuffers" or "glGenVertexArrays" or "glGenFramebuffers" =>
            (nint)(delegate* unmanaged[Cdecl]<int, int*, void>)&Generate,
        _ => (nint)(delegate* unmanaged[Cdecl]<nint>)&Nothing,
    };

    /// <summary>
    /// Takes no arguments although many callers pass some: under cdecl the caller clears them away.
    /// The 0 also reads as no error from glGetError.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint Nothing() => 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static nint GetString(uint name) => Name;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static uint CreateShader(uint stage) => (uint)++lastId;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static uint CreateProgram()
    {
        // Forgets the previous program's uniforms, which would otherwise be reported for this one
        // too.
        Declared.Clear();
        return (uint)++lastId;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void ShaderSource(uint shader, int count, byte** texts, int* lengths)
    {
        // Reads the first text only, up to its terminating zero; count and lengths play no part.
        foreach (Match match in Declaration().Matches(Marshal.PtrToStringUTF8((nint)texts[0]) ?? ""))
        {
            UniformType? type = match.Groups[1].Value switch
            {
                "float" => UniformType.Float,
                "int" => UniformType.Int,
                "vec4" => UniformType.FloatVec4,
                "mat4" => UniformType.FloatMat4,
                "sampler2D" => UniformType.Sampler2D,
                _ => null,
            };
            // Two stages may declare the same uniform, which is listed once. Its place in the list
            // is the index that GetActiveUniform takes.
            if (type is { } known && !Declared.Contains((match.Groups[2].Value, known)))
                Declared.Add((match.Groups[2].Value, known));
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void GetInteger(GLEnum name, int* value) => *value = name switch
    {
        GLEnum.NumExtensions => 0,
        GLEnum.MaxTextureBufferSize => 1 << 27,
        _ => 1 << 14,
    };

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void GetValue(uint id, GLEnum name, int* value) => *value = name switch
    {
        GLEnum.CompileStatus or GLEnum.LinkStatus => 1,
        GLEnum.ActiveUniforms => Declared.Count,
        GLEnum.ActiveUniformMaxLength => 256,
        _ => 0,
    };

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void GetActiveUniform(uint id, uint index, int room, int* length, int* size, UniformType* type, byte* name)
    {
        var text = new Span<byte>(name, room);
        var written = Encoding.UTF8.GetBytes(Declared[(int)index].Name, text);
        // The terminating zero needs a byte beyond the name, so a room of 256 holds names of up to
        // 255 bytes.
        text[written] = 0;
        (*length, *size, *type) = (written, 1, Declared[(int)index].Type);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Generate(int count, int* ids)
    {
        for (var i = 0; i < count; i++)
            ids[i] = ++lastId;
    }

    /// <summary>
    /// The semicolon must follow the name directly: "uniform vec4 tint;" matches, an array such as
    /// "uniform mat4 bones[64];" does not.
    /// </summary>
    [GeneratedRegex(@"^\s*uniform (\w+) (\w+);", RegexOptions.Multiline)]
    private static partial Regex Declaration();
}
