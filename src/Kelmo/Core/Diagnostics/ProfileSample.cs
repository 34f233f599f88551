/*
 * Accumulates the measurements of one name: each Update replaces the last values, raises the
 * maxima and adds to the totals, and ToString prints them all on one line.
 */
using System.Globalization;

namespace Kelmo;

/// <summary>What one named piece of work has cost so far. Times in seconds, memory in allocated bytes.</summary>
public sealed class ProfileSample(string name)
{
    public string Name => name;

    public float LastTime { get; private set; }

    public long LastMemory { get; private set; }

    public float LastDeltaTime { get; private set; }

    public long LastDeltaMemory { get; private set; }

    public float MaxDeltaTime { get; private set; }

    public long MaxDeltaMemory { get; private set; }

    public int Count { get; private set; }

    public float TotalTime { get; private set; }

    public long TotalMemory { get; private set; }

    /// <summary>
    /// Time and memory are readings at the end of the work; the deltas are what the work itself
    /// cost.
    /// </summary>
    public void Update(float time, long memory, float deltaTime, long deltaMemory)
    {
        (LastTime, LastMemory, LastDeltaTime, LastDeltaMemory) = (time, memory, deltaTime, deltaMemory);
        // The two maxima are kept apart and may stem from different updates.
        MaxDeltaTime = Math.Max(MaxDeltaTime, deltaTime);
        MaxDeltaMemory = Math.Max(MaxDeltaMemory, deltaMemory);
        Count++;
        TotalTime += deltaTime;
        TotalMemory += deltaMemory;
    }

    /// <summary>
    /// Memory is cut to whole units: 1536 bytes print as 1 KB, and less than 1048576 bytes as 0 MB.
    /// </summary>
    public override string ToString() => string.Create(
        CultureInfo.InvariantCulture,
        $"{name}: at {LastTime:F1} s, {LastMemory >> 20} MB; "
        + $"last {LastDeltaTime * 1000:F2} ms, {LastDeltaMemory / 1024} KB; "
        + $"most {MaxDeltaTime * 1000:F2} ms, {MaxDeltaMemory / 1024} KB; "
        + $"{Count} times, {TotalTime:F2} s, {TotalMemory >> 20} MB in all");
}
