using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    const long MostGrowth = 32 << 20;

    long lowest;

    /// <summary>Releases what references and collected values held. Runs once a frame.</summary>
    public void Collect()
    {
        LetGo();
        CallRuntime("watchCompiler");
        lowest = Math.Min(lowest, UsedMemory);
        if (UsedMemory - lowest < MostGrowth)
            return;
        // Functions that the host has replaced go with their managed half, and a client without garbage never collects.
        const int young = 1;
        GC.Collect(young);
        lowest = UsedMemory;
    }

    public void CollectGarbage()
    {
        const int full = 2;
        LetGo();
        _ = lua_gc(Handle, full, 0);
        LetGo();
    }

    void LetGo()
    {
        References.ReleaseQueued();
        Translator.ReleaseCollected();
    }

    /// <summary>Memory has run out: lets go of what only uncollected managed objects keep.</summary>
    static int Relieve(nint L)
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Of(L).LetGo();
        return 0;
    }
}
