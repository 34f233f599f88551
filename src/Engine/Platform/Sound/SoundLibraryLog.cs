using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The system's sound library prints a page of its own when there is no sound card.</summary>
internal static unsafe class SoundLibraryLog
{
    public static void Silence()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out var library)
            && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var setHandler))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore()
    {
    }
}
