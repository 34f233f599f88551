using System.Diagnostics;

namespace Kelmo.Engine;

/// <summary>Keeps a frame rate by sleeping. Frames that come late do not make the next ones hurry.</summary>
internal sealed class FramePace
{
    const int ScreenRate = 60;
    const int Breath = 1;

    long due = Stopwatch.GetTimestamp();

    /// <param name="rate">Frames a second; 0 or below when none is set.</param>
    /// <param name="waitsForScreen">The swap of the pictures has waited already.</param>
    public void Wait(int rate, bool waitsForScreen)
    {
        if (rate <= 0 && waitsForScreen)
            return;
        due += Stopwatch.Frequency / (rate > 0 ? rate : ScreenRate);
        var now = Stopwatch.GetTimestamp();
        if (due > now)
            Thread.Sleep((int)Stopwatch.GetElapsedTime(now, due).TotalMilliseconds);
        else
            due = now;
    }

    /// <summary>Only as long as others need to get at the processor.</summary>
    public void Hurry()
    {
        Thread.Sleep(Breath);
        due = Stopwatch.GetTimestamp();
    }
}
