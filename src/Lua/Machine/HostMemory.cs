using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>
/// Scripts also fill the memory with what their calls make the host hold. While that is too much, few calls a frame go on:
/// enough to let go of something.
/// </summary>
static class HostMemory
{
    const int CallsAFrame = 100;

    static volatile bool isFull;
    static bool isWatched;
    static int calls;

    internal static bool IsFull => isFull;

    internal static void Watch()
    {
        if (!isWatched)
            _ = new Collection();
        isWatched = true;
    }

    internal static void BeginFrame() => calls = 0;

    /// <summary>Raises an error for a call too many.</summary>
    internal static void CheckCall()
    {
        if (++calls <= CallsAFrame)
            return;
        isFull = !ObjectMemory.HasRoom(0);
        if (isFull)
            throw new LuaScriptError("not enough memory", null, null);
    }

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
