namespace Kelmo.Packer;

/// <summary>Lets as much be made at once as there is memory for, and at least one thing.</summary>
internal sealed class MemoryBudget
{
    /// <summary>Behind something of this size it pays to clean up.</summary>
    const long Large = 100 << 20;

    readonly object gate = new();
    readonly long most = HalfOfFreeMemory();
    long used;

    public T Run<T>(long bytes, Func<T> make)
    {
        lock (gate)
        {
            while (used > 0 && used + bytes > most)
                Monitor.Wait(gate);
            used += bytes;
        }

        try
        {
            return make();
        }
        finally
        {
            if (bytes > Large)
                GC.Collect();
            lock (gate)
            {
                used -= bytes;
                Monitor.PulseAll(gate);
            }
        }
    }

    static long HalfOfFreeMemory()
    {
        // What others use is counted when garbage is collected.
        GC.Collect(0);
        var memory = GC.GetGCMemoryInfo();
        return (memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes) / 2;
    }
}
