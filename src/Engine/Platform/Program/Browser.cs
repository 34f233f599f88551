/*
 * Hands a web or mail address to the desktop's opener, at most once per pause, and logs an address
 * that it refuses or that no program takes.
 */
using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Opens addresses with the desktop's own program for them.</summary>
internal static class Browser
{
    /// <summary>Scripts call this, and nobody clicks faster.</summary>
    const int Pause = 500;

    /// <summary>
    /// Starts one pause back, so that even a call at tick 0 passes: 0 - (-500) is not below 500.
    /// </summary>
    static long lastTime = -Pause;

    public static void Open(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https" or "mailto"))
        {
            EngineLog.Write($"Not opened, as it is no web or mail address: {url}", LogKind.Warning);
            return;
        }

        // A call 300 ms after the last accepted one is dropped without a log line. It leaves
        // lastTime alone, so it does not lengthen the wait.
        if (Environment.TickCount64 - lastTime < Pause)
            return;
        lastTime = Environment.TickCount64;
        try
        {
            var opener = OperatingSystem.IsMacOS() ? "open" : "xdg-open";
            using var process = OperatingSystem.IsWindows()
                ? Process.Start(new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true })
                : Process.Start(opener, [address.AbsoluteUri]);
        }
        catch (Exception exception) when (exception is System.ComponentModel.Win32Exception or IOException)
        {
            EngineLog.Write($"No program opens {address}: {exception.Message}", LogKind.Warning);
        }
    }
}
