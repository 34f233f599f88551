using System.Diagnostics;

namespace Kelmo;

/// <summary>What one piece of work has cost since the last report, in microseconds.</summary>
sealed class SectionTimer(string name)
{
    long startedAt;
    int depth;
    bool accumulates;
    double accumulated;
    double inFrame;
    double sum;
    double longestFrame;
    double longestCall;
    int frames;
    int calls;

    public string Name => name;

    public void Begin()
    {
        if (++depth == 1)
            startedAt = Stopwatch.GetTimestamp();
    }

    /// <summary>False within an outer pair, and for an end too many: the next begin makes up for it.</summary>
    public bool End(out double microseconds)
    {
        microseconds = 0;
        if (--depth != 0)
            return false;
        microseconds = Stopwatch.GetElapsedTime(startedAt).TotalMicroseconds;
        if (accumulates)
            accumulated += microseconds;
        else
            Add(microseconds);
        return true;
    }

    public void Accumulate() => (accumulates, accumulated) = (true, 0);

    /// <summary>The sum stays until it begins anew.</summary>
    public void Commit() => Add(accumulated);

    public void Add(double microseconds)
    {
        inFrame += microseconds;
        longestCall = Math.Max(longestCall, microseconds);
        calls++;
    }

    public void CloseFrame()
    {
        sum += inFrame;
        longestFrame = Math.Max(longestFrame, inFrame);
        inFrame = 0;
        frames++;
    }

    /// <summary>The line of a report, after which everything is counted anew.</summary>
    public string Report()
    {
        var line = $"{name}: {Average(calls):F0} a call, {Average(frames):F0} a frame, "
            + $"longest frame {longestFrame:F0}, longest call {longestCall:F0}";
        (sum, longestFrame, longestCall, frames, calls) = (0, 0, 0, 0, 0);
        return line;
    }

    double Average(int count) => count > 0 ? sum / count : 0;
}
