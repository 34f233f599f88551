using System.ComponentModel;
using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Runs ffmpeg, which decodes a film or its sound into a pipe.</summary>
internal sealed class MediaReader : IDisposable
{
    readonly Process process;
    string? complaint;

    /// <param name="address">A path, or an address of HTTP or of a local file.</param>
    /// <param name="result">What ffmpeg is to make of it.</param>
    public MediaReader(string address, bool loop, params ReadOnlySpan<string> result)
    {
        var start = new ProcessStartInfo("ffmpeg")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            RedirectStandardInput = true,
        };

        // A list of other films must not lead anywhere else.
        string[] arguments =
        [
            "-nostdin", "-v", "error", "-protocol_whitelist", "file,http,https,tcp,tls,crypto",
            "-stream_loop", loop ? "-1" : "0",
            "-i", WebAddress.LocalPath(address) is { } path ? "file:" + path : address,
            .. result, "pipe:1",
        ];
        foreach (var argument in arguments)
            start.ArgumentList.Add(argument);
        try
        {
            process = Process.Start(start)!;
        }
        catch (Win32Exception)
        {
            throw new InvalidOperationException("videos need the program ffmpeg");
        }

        process.ErrorDataReceived += (_, line) => complaint ??= line.Data;
        process.BeginErrorReadLine();
    }

    public Stream Output => process.StandardOutput.BaseStream;

    /// <summary>The first thing that ffmpeg had to say, once its output has ended.</summary>
    public string? Complaint()
    {
        process.WaitForExit();
        return complaint;
    }

    public void Dispose()
    {
        try
        {
            process.Kill();
        }
        catch (InvalidOperationException)
        {
            // It has ended by itself.
        }
    }
}
