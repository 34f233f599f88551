using System.Diagnostics;

namespace Kelmo;

/// <summary>
/// Measures named pieces of work that allocate, on the thread that used it first; others are ignored. Work that
/// allocates nothing or takes less than 10 microseconds is not recorded.
/// </summary>
public static class ProfileSampler
{
    const float ShortestTime = 1e-5f;

    static readonly long StartedAt = Stopwatch.GetTimestamp();
    static readonly List<ProfileSample> AllSamples = [];

    static Thread? mainThread;
    static float referenceTime;
    static long referenceMemory;

    /// <summary>In the order in which they were first recorded.</summary>
    public static IReadOnlyList<ProfileSample> Samples => AllSamples;

    static float Now => (float)Stopwatch.GetElapsedTime(StartedAt).TotalSeconds;

    static bool IsOnMainThread => Thread.CurrentThread == (mainThread ??= Thread.CurrentThread);

    /// <summary>Every end measures from the last begin, whatever its name.</summary>
    public static void BeginSample(string name)
    {
        if (!IsOnMainThread)
            return;
        referenceTime = Now;
        referenceMemory = GC.GetAllocatedBytesForCurrentThread();
    }

    public static void EndSample(string name)
    {
        if (!IsOnMainThread)
            return;
        var (time, memory) = (Now, GC.GetAllocatedBytesForCurrentThread());
        if (memory == referenceMemory || time - referenceTime < ShortestTime)
            return;
        SampleOf(name).Update(time, memory, time - referenceTime, memory - referenceMemory);
    }

    // Apart from its caller, which must not allocate before it has measured.
    static ProfileSample SampleOf(string name)
    {
        var sample = AllSamples.Find(known => known.Name == name);
        if (sample == null)
            AllSamples.Add(sample = new ProfileSample(name));
        return sample;
    }
}
