using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelmo.Engine;

/// <summary>The desktop's own dialog in which the player chooses a file.</summary>
public static unsafe class FileDialog
{
    static int open;

    static readonly SDL_DialogFileFilter* Pictures = MakeFilter("PNG, JPEG", "png;jpg;jpeg");

    /// <summary>
    /// Returns at once. The path comes later, once, on any thread: null when the player chose none, when a dialog is open
    /// already, or when there is none, which is logged.
    /// </summary>
    public static void ChoosePicture(Action<string?> chosen)
    {
        if (Window.Current == null || Runtime.Current.Program.IsOffscreen)
        {
            EngineLog.Write("Without a display there is no dialog for files.", LogKind.Warning);
            chosen(null);
            return;
        }

        if (Interlocked.Exchange(ref open, 1) == 1)
        {
            chosen(null);
            return;
        }

        SDL_ShowOpenFileDialog(&OnClosed, (nint)GCHandle.Alloc(chosen), null, Pictures, 1, (byte*)null, false);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnClosed(nint state, byte** files, int filter)
    {
        var handle = GCHandle.FromIntPtr(state);
        var chosen = (Action<string?>)handle.Target!;
        handle.Free();
        open = 0;
        try
        {
            if (files == null)
                EngineLog.Write($"The dialog for files does not open: {SDL_GetError()}", LogKind.Warning);
            var path = files == null ? null : Marshal.PtrToStringUTF8((nint)files[0]);
            chosen(string.IsNullOrEmpty(path) ? null : path);
        }
        catch (Exception exception)
        {
            // Nothing may reach the library.
            EngineLog.Write(exception);
        }
    }

    /// <summary>The library reads it while the dialog is open, so it is never freed.</summary>
    static SDL_DialogFileFilter* MakeFilter(string name, string endings)
    {
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(name);
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8(endings);
        return filter;
    }
}
