/*
 * Turns a film into a bounded queue of pictures. The constructor starts a reader and a background
 * thread; Decode there parses one picture after another and queues it, while the player takes
 * pictures by TryTake and hands their arrays back by GiveBack for reuse. The queue's completion is
 * the sign that the film is over, whether it ended, broke off or was disposed of.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Text;

namespace Kelmo.Engine;

/// <summary>Decodes the pictures of a film a few frames ahead, at an even rate.</summary>
internal sealed class VideoFrames : IDisposable
{
    public const int Rate = 30;

    const int Ahead = 4;
    const int MostSide = 8192;

    /// <summary>
    /// When four pictures wait, Add blocks, and so the decoder rests until one is taken.
    /// </summary>
    readonly BlockingCollection<VideoFrame> ready = new(Ahead);
    readonly ConcurrentBag<byte[]> spare = [];
    readonly MediaReader reader;
    readonly FilmAddress film;
    volatile bool isClosed;

    public VideoFrames(FilmAddress film, bool loop)
    {
        this.film = film;

        // Each picture brings its size along. Row 0 is the bottom row.
        reader = new MediaReader(
            film, loop, "-an", "-vf", $"fps={Rate},vflip", "-pix_fmt", "rgba", "-c:v", "pam", "-f", "image2pipe");
        new Thread(Decode) { IsBackground = true, Name = "Video" }.Start();
    }

    /// <summary>There will be no more frames.</summary>
    public bool IsOver => ready.IsCompleted;

    /// <summary>Whether there is a frame to take.</summary>
    public bool WaitForFrame(int milliseconds)
    {
        // Also ends at the film's end, or a caller would wait out its whole time for nothing.
        if (milliseconds > 0)
            SpinWait.SpinUntil(() => ready.Count > 0 || IsOver, milliseconds);
        return ready.Count > 0;
    }

    public bool TryTake(out VideoFrame frame, int milliseconds) => ready.TryTake(out frame, milliseconds);

    /// <summary>
    /// The caller must be done with the pixels: the decoder may overwrite them at once.
    /// </summary>
    public void GiveBack(VideoFrame frame) => spare.Add(frame.Pixels);

    public void Dispose()
    {
        // Set before the reader closes, so that the failed read is not logged as a missing video.
        // Emptying the queue then frees a decoder that is blocked in Add.
        isClosed = true;
        reader.Dispose();
        while (ready.TryTake(out _))
        {
        }

        spare.Clear();
    }

    void Decode()
    {
        var count = 0;
        try
        {
            while (!isClosed && ReadFrame() is { } frame)
            {
                ready.Add(frame);
                count++;
            }
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or FormatException)
        {
            // Broken off.
        }

        // Only a film without a single picture is reported; one that breaks off later just ends.
        if (count == 0 && !isClosed)
            EngineLog.Write($"No video at {film.Source}: {reader.Complaint() ?? "it holds no pictures"}", LogKind.Warning);
        ready.CompleteAdding();
    }

    VideoFrame? ReadFrame()
    {
        var (width, height) = (0, 0);
        while (ReadLine() is { } line)
        {
            if (line.StartsWith("WIDTH ", StringComparison.Ordinal))
                width = int.Parse(line.AsSpan(6), CultureInfo.InvariantCulture);
            else if (line.StartsWith("HEIGHT ", StringComparison.Ordinal))
                height = int.Parse(line.AsSpan(7), CultureInfo.InvariantCulture);
            // Other header lines are skipped. The pixels begin right behind this one.
            if (line != "ENDHDR")
                continue;
            // Keeps the size within an int: 8192 * 8192 * 4 is 268,435,456.
            if (width is < 1 or > MostSide || height is < 1 or > MostSide)
                throw new InvalidDataException();
            var size = width * height * 4;
            // A spare array of another size is dropped here, so the pool adapts when the picture
            // size changes.
            if (!spare.TryTake(out var pixels) || pixels.Length != size)
                pixels = new byte[size];
            reader.Output.ReadExactly(pixels);
            return new VideoFrame(width, height, pixels);
        }

        return null;
    }

    /// <summary>
    /// Reads single bytes, since reading ahead would swallow pixels. Null at the end of the stream,
    /// even after half a line.
    /// </summary>
    string? ReadLine()
    {
        var line = new StringBuilder();
        for (var next = reader.Output.ReadByte(); next >= 0; next = reader.Output.ReadByte())
        {
            if (next == '\n')
                return line.ToString();
            line.Append((char)next);
        }

        return null;
    }
}
