using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

[assembly: DisableRuntimeMarshalling]

namespace Kelmo.Lua;

/// <summary>Loads the Lua machine and the native half of the host, once a process.</summary>
internal static unsafe class LuaMachine
{
    internal const string Machine = "luajit";
    internal const string Shim = "kelmolua";

    const int ResolveNow = 2;
    const int Global = 0x100;
    const int PrivateAnonymousUnreserved = 0x2 | 0x20 | 0x4000;
    const nuint Room = 1u << 30;
    const nuint FillerSize = 512 << 10;
    const int MaxFillers = 8192;

    static readonly Lazy<(nint Machine, nint Shim)> Libraries = new(Load);

    [ModuleInitializer]
    [System.Diagnostics.CodeAnalysis.SuppressMessage("Usage", "CA2255", Justification = "imports must find their library")]
    internal static void Install() => NativeLibrary.SetDllImportResolver(typeof(LuaMachine).Assembly, Resolve);

    static nint Resolve(string name, Assembly assembly, DllImportSearchPath? path) => name switch
    {
        Machine => Libraries.Value.Machine,
        Shim => Libraries.Value.Shim,
        _ => 0,
    };

    static (nint Machine, nint Shim) Load()
    {
        // The compiler needs free address space within a gigabyte of the machine's own code, and the runtime has
        // taken nearly all of it where a library would land: fill the small holes first.
        var fillers = new List<nint>();
        var room = Map(Room);
        while (room != -1 && fillers.Count < MaxFillers)
        {
            var filler = Map(FillerSize);
            if (filler == -1) break;
            fillers.Add(filler);
            if (filler < room) break;
        }
        if (room != -1) _ = munmap(room, Room);
        var machine = Open("libluajit-5.1.so.2");
        foreach (var filler in fillers) _ = munmap(filler, FillerSize);
        return (machine, Open(Path.Combine(AppContext.BaseDirectory, "libkelmolua.so")));
    }

    static nint Map(nuint size) => mmap(0, size, 0, PrivateAnonymousUnreserved, -1, 0);

    // Not NativeLibrary.Load: it hides the symbols that the shim and the socket library link to.
    static nint Open(string file)
    {
        // Found only after the failure, this function no longer knows the reason: looking for it clears that.
        _ = dlerror();
        fixed (byte* name = System.Text.Encoding.UTF8.GetBytes(file + '\0'))
        {
            var library = dlopen(name, ResolveNow | Global);
            if (library != 0) return library;
        }
        throw new DllNotFoundException(Marshal.PtrToStringUTF8(dlerror()));
    }

    internal static nint Symbol(nint library, string name) => NativeLibrary.GetExport(library, name);

    internal static nint OpenLibrary(string file) => Open(file);

    [DllImport("libc")]
    static extern nint mmap(nint address, nuint length, int protection, int flags, int file, nint offset);

    [DllImport("libc")]
    static extern int munmap(nint address, nuint length);

    [DllImport("libc")]
    static extern nint dlopen(byte* file, int flags);

    [DllImport("libc")]
    static extern nint dlerror();
}
