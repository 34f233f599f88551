using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>
/// The driver compiles a program when something is first drawn with it, which takes milliseconds. Screens of a running game
/// spread that over some frames: what a frame has no time for appears in one of the next.
/// </summary>
public sealed class FirstSight
{
    double spent;
    bool hasWaiting;

    public static FirstSight Current => Runtime.Current.Rendering.FirstSight;

    /// <summary>About how long new programs may hold up one frame, at least one of them; without limit unless somebody sets one.</summary>
    public double Milliseconds { get; set; } = double.PositiveInfinity;

    /// <summary>The last frame showed all there was to see.</summary>
    public bool IsComplete { get; private set; } = true;

    internal void EndFrame() => (spent, IsComplete, hasWaiting) = (0, !hasWaiting, false);

    /// <summary>False when what is new to the driver has to wait for the next frame.</summary>
    internal bool Allows()
    {
        if (spent == 0 || spent < Milliseconds)
            return true;
        hasWaiting = true;
        return false;
    }

    internal void Add(long start) => spent += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
}
