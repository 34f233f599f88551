using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    const long MostGrowth = 32 << 20;
    const int YoungCollections = 3;

    long lowest;
    int youngCollections;

    /// <summary>Releases what references and collected values held. Runs once a frame.</summary>
    public void Collect()
    {
        HostMemory.BeginFrame();
        LetGo();
        if (host_tidy(host) != 0)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        if (UsedMemory <= (long)host->Limit)
            CallRuntime("watchCompiler");
        lowest = Math.Min(lowest, UsedMemory);
        if (UsedMemory - lowest < MostGrowth)
            return;
        CollectManaged();
        lowest = UsedMemory;
    }

    public void CollectGarbage()
    {
        const int full = 2;
        LetGo();
        _ = lua_gc(Running, full, 0);
        LetGo();
    }

    /// <summary>
    /// Functions that the host has replaced go with their managed half, and a client without garbage never collects.
    /// Those that were in use for long are only found by a whole collection, which then runs beside the frames.
    /// </summary>
    void CollectManaged()
    {
        const int young = 1;
        if (youngCollections++ < YoungCollections)
        {
            GC.Collect(young);
            return;
        }

        youngCollections = 0;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    void LetGo()
    {
        References.ReleaseQueued();
        Translator.ReleaseCollected();
        Room.Release();
    }

    /// <summary>Looks through all memory: scripts hold objects, and objects hold scripts' functions.</summary>
    internal void FindGarbage()
    {
        CollectObjects();
        CollectGarbage();
        CollectObjects();
    }

    /// <summary>What only scripts' garbage holds is garbage too. Scripts of other threads may be running just now.</summary>
    internal static void FindGarbageOfThread()
    {
        foreach (var state in states)
        {
            if (state is { IsClosed: false } && state.thread == Environment.CurrentManagedThreadId)
                state.CollectGarbage();
        }
    }

    void CollectObjects()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        LetGo();
    }

    static int Relieve(nint L)
    {
        Of(L).FindGarbage();
        return 0;
    }
}
