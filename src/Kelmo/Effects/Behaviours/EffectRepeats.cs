namespace Kelmo;

/// <summary>When something happens that happens once, some times or without end.</summary>
struct EffectRepeats
{
    const int MostAtOnce = 50;

    float next;
    float interval;
    int left;
    bool isEndless;

    /// <param name="delay">Seconds before the first time.</param>
    /// <param name="interval">Seconds between two times; without them all happen at once.</param>
    /// <param name="count">0 with an interval: without end.</param>
    public EffectRepeats(float delay, float interval, int count)
    {
        (next, this.interval) = (delay, interval);
        isEndless = count <= 0 && interval > 0;
        left = Math.Max(count, 1);
    }

    public readonly bool IsOver => left == 0;

    /// <summary>The clock begins anew: what is left comes as long after that as it would have come from now on.</summary>
    public void GoOnFrom(float time) => next -= time;

    public void Stop() => (left, isEndless) = (0, false);

    /// <summary>How often it has happened since the last question, however long the frames are.</summary>
    public int TakeDue(float time)
    {
        var due = 0;
        for (; left > 0 && time >= next && due < MostAtOnce; due++)
        {
            next += interval;
            if (!isEndless)
                left--;
        }

        return due;
    }
}
