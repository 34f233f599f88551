using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>When the client lets go of memory that nobody uses any more: seldom, since it costs a frame.</summary>
public sealed class MemoryPolicy
{
    const double UsualDelay = 3600;

    static readonly Setting<double> chosenDelay = new("KelmoProxy.GCDelayTime", 0);

    int weight;
    bool isRequested;
    float lastCleanup;

    static MemoryPolicy My => ClientParts.Of<MemoryPolicy>();

    /// <summary>Seconds of real time that lie at least between two passes.</summary>
    internal static double Delay => Math.Max(chosenDelay, UsualDelay);

    /// <summary>
    /// Asks for a release of memory with the next pass. What is asked for during a scene switch is dropped.
    /// </summary>
    public static void RequestCleanup(int weight)
    {
        if (SceneSwitch.IsRunning)
            return;
        My.isRequested = true;
        My.weight += weight;
    }

    /// <summary>In the background: no frame waits for it.</summary>
    public static void CollectGarbage()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
        ClientLog.Info("Garbage is collected");
    }

    /// <summary>When the client begins, and once a frame.</summary>
    internal static void Begin() => My.lastCleanup = GameClock.RealTime;

    internal static void Update()
    {
        var elapsed = GameClock.RealTime - My.lastCleanup;
        if (Delay > elapsed)
            return;
        Begin();
        if (!My.isRequested)
            return;
        ClientLog.Warning("Memory is released: weight {0} in {1} s", My.weight, elapsed);
        (My.isRequested, My.weight) = (false, 0);
        ClientRoutines.Start(Release());
    }

    static IEnumerator Release()
    {
        var unload = Resources.UnloadUnused();
        do
        {
            yield return null;
        }
        while (!unload.IsDone);
        CollectGarbage();
        Begin();
    }
}
