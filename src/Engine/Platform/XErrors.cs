using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// X11 reports a request that failed later, and Xlib then ends the program. Mostly it was an answer to another program that is
/// gone by now, as clipboard managers are when they have asked for what was copied.
/// </summary>
internal static unsafe partial class XErrors
{
    /// <summary>From now on the game goes on. Where SDL wants to know of an error, it listens itself.</summary>
    public static void PassOver() => SetHandler(&Ignore);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Ignore(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6", EntryPoint = "XSetErrorHandler")]
    private static partial nint SetHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
