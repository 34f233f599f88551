using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Sends new pictures to graphics memory part by part, so that no frame waits for a large one.</summary>
internal sealed class TextureArrivals
{
    readonly Queue<(Texture2D Texture, Task Room, Action Finish)> waiting = new();

    /// <param name="finish">Called when the texture can be drawn at once.</param>
    public void Add(Texture2D texture, Action finish)
    {
        if (GraphicsDevice.Current is { } device)
            waiting.Enqueue((texture, device.TakeMemoryAhead(texture.SizeInGraphicsMemory), finish));
        else
            finish();
    }

    /// <summary>Once a frame; at least one part.</summary>
    public void Continue(GraphicsDevice device, double milliseconds)
    {
        var start = Stopwatch.GetTimestamp();
        while (waiting.TryPeek(out var next) && next.Room.IsCompleted)
        {
            // Scripts find textures before they have arrived: one that fails must not come again in each frame.
            var isOver = true;
            try
            {
                isOver = !next.Texture.IsAlive || next.Texture.SendPart(device);
            }
            finally
            {
                if (isOver)
                {
                    waiting.Dequeue();
                    next.Finish();
                }
            }

            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds >= milliseconds)
                return;
        }
    }
}
