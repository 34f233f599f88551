using System.Diagnostics;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>
/// Lua takes an object of the host for a few bytes, whatever that holds, and .NET keeps it as long as Lua does: such garbage
/// would fill the memory before either looked for it. So Lua's collector also goes on with what the host allocates on the
/// scripts' thread; what others load meanwhile is none of their garbage.
/// </summary>
sealed class LuaPace(LuaObjectTranslator translator)
{
    /// <summary>Bytes of the host. About twice as many may be garbage.</summary>
    const long Round = 128 << 20;

    const long Portion = 1 << 20;

    long seen = GC.GetAllocatedBytesForCurrentThread();
    long lastRoundTime = Stopwatch.Frequency / 100;
    long roundTime;

    /// <summary>
    /// To be called before a script gets another object. Each portion takes its share of a round's time: counted in the
    /// collector's own steps, the second half of a round would come all at once, and be seen.
    /// </summary>
    internal void Follow(nint L)
    {
        const int step = 5, size = 4;
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        if (allocated - seen < Portion)
            return;
        var share = Math.Min((double)(allocated - seen) / Round, 1);
        seen = allocated;
        var begin = Stopwatch.GetTimestamp();
        var end = begin + (long)(Math.Max(roundTime, lastRoundTime) * share);
        var isOver = false;
        while (!isOver && Stopwatch.GetTimestamp() <= end)
            isOver = lua_gc(L, step, size) != 0;
        roundTime += Stopwatch.GetTimestamp() - begin;
        if (isOver)
            (lastRoundTime, roundTime) = (roundTime, 0);
        translator.ReleaseCollected();
    }
}
