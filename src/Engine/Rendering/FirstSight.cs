using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>
/// The driver compiles a program when something is first drawn with it, which takes milliseconds. Screens of a running game
/// spread that over some frames: what a frame has no time for appears in one of the next. What is seen already never waits.
/// </summary>
public sealed class FirstSight
{
    const double LateMilliseconds = 15;

    double spent;
    bool hasWaiting;
    bool hasPostponed;

    public static FirstSight Current => Runtime.Current.Rendering.FirstSight;

    /// <summary>About how long new programs may hold up one frame, at least one of them; no limit unless one is set.</summary>
    public double Milliseconds { get; set; } = double.PositiveInfinity;

    /// <summary>The last frame showed all there was to see.</summary>
    public bool IsComplete { get; private set; } = true;

    /// <summary>
    /// Draws now what the next frame draws again, so what is new may wait for that, and shadows are still those of the last one.
    /// </summary>
    /// <returns>False while nobody looks at the screen: nothing is drawn then.</returns>
    public static bool Render(Camera camera)
    {
        var rendering = Runtime.Current.Rendering;
        if (GraphicsDevice.Current == null || !rendering.IsLookedAt)
            return false;
        rendering.Draw(camera, isRepeated: true);
        return true;
    }

    internal void EndFrame()
    {
        hasPostponed = hasWaiting && spent == 0;
        (spent, IsComplete, hasWaiting) = (0, !hasWaiting, false);
    }

    /// <summary>False when what is new to the driver has to wait for the next frame.</summary>
    internal bool Allows()
    {
        if (spent == 0 ? hasPostponed || !IsLate : spent < Milliseconds)
            return true;
        hasWaiting = true;
        return false;
    }

    /// <summary>Scripts have taken long already: new programs leave one such frame alone, but never two in a row.</summary>
    bool IsLate => Runtime.Current.Clock.SinceFrameBegan * 1000 > Math.Max(Milliseconds, LateMilliseconds);

    internal void Add(long start) => spent += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
}
