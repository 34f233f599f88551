namespace Kelmo.Tests;

/// <summary>
/// What is lost is lost each time. What another thread has not finished yet, or keeps for its next work, makes a difference once.
/// </summary>
static class LostMemory
{
    /// <param name="most">In bytes.</param>
    public static void AssertNone(long most, Action use)
    {
        var growth = 0L;
        for (var attempt = 0; attempt < 5; attempt++)
        {
            var before = Measure();
            use();
            growth = Measure() - before;
            if (growth <= most)
                return;
        }

        Assert.Fail($"{growth} bytes more each time");
    }

    static long Measure()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return GC.GetTotalMemory(forceFullCollection: true);
    }
}
