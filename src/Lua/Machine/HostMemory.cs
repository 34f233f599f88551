using System.Diagnostics.CodeAnalysis;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>
/// Scripts also fill the memory with what their calls make the host hold. While that is too much, few calls a frame go on,
/// and only as long as they take little: enough to let go of something.
/// </summary>
static class HostMemory
{
    const int CallsAFrame = 100;
    const long BytesAFrame = 1 << 20;

    /// <summary>In bytes. Of what is shorter, so few calls keep little.</summary>
    const int LongText = 10_000;

    static volatile bool isFull;
    static bool isWatched;
    static int calls;
    static long bytesBefore;

    internal static bool IsFull => isFull;

    internal static void Watch()
    {
        if (isWatched)
            return;
        isWatched = true;
        _ = new Collection();
        ObjectMemory.Searching += LuaVmState.FindGarbageOfThread;
    }

    internal static void BeginFrame() => (calls, bytesBefore) = (0, GC.GetAllocatedBytesForCurrentThread());

    /// <summary>Raises an error for a call too many.</summary>
    internal static void CheckCall()
    {
        if (++calls <= CallsAFrame && GC.GetAllocatedBytesForCurrentThread() - bytesBefore <= BytesAFrame)
            return;
        isFull = !ObjectMemory.HasRoom(0);
        if (isFull)
            Refuse();
    }

    /// <summary>Raises an error for a text that the host has no room for.</summary>
    internal static void CheckText(nuint bytes)
    {
        if (bytes > LongText && !ObjectMemory.HasRoom((long)bytes * sizeof(char)))
            Refuse();
    }

    [DoesNotReturn]
    internal static void Refuse() => throw new LuaScriptError("not enough memory", null, null);

    /// <summary>Garbage of which each collection of .NET makes another: so every one is heard of.</summary>
    sealed class Collection
    {
        ~Collection()
        {
            isFull = !ObjectMemory.Fits(0);
            _ = new Collection();
        }
    }
}
