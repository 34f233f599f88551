namespace Kelmo.Engine.Tests;

static class Allocations
{
    /// <summary>
    /// In bytes, by this thread; the less of two tries, for after a full collection a frame asks how much memory is left.
    /// </summary>
    public static long OfTenFrames(Action frame) => Math.Min(Measure(frame), Measure(frame));

    static long Measure(Action frame)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 10; i++)
            frame();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
