using System.ComponentModel;
using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Runs ffmpeg, which decodes a film or its sound into a pipe.</summary>
internal sealed class MediaReader : IDisposable
{
    /// <summary>Films that hold their pictures and sounds themselves. Lists of other films lead anywhere.</summary>
    const string Formats = "mov,matroska,avi,asf,flv,mpeg,mpegts,mpegvideo,ogg";

    /// <summary>In one picture: somewhat more than 3840 x 2160. Decoder and player hold several.</summary>
    const string MostPixels = "9000000";

    readonly Process process;
    string? complaint;

    /// <param name="result">What ffmpeg is to make of the film.</param>
    public MediaReader(FilmAddress film, bool loop, params ReadOnlySpan<string> result)
    {
        var start = new ProcessStartInfo("ffmpeg")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            RedirectStandardInput = true,
        };

        string[] arguments =
        [
            "-nostdin", "-v", "error", "-protocol_whitelist", film.Protocols, "-format_whitelist", Formats,
            "-max_pixels", MostPixels, "-stream_loop", loop ? "-1" : "0", "-i", film.Source, .. result, "pipe:1",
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
