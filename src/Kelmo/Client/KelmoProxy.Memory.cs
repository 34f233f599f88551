using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

public sealed partial class KelmoProxy
{
    const double UsualGcDelay = 3600;

    static int mCleanupWeight;
    static bool mCleanupRequested;
    static float mLastCleanupTime;

    /// <summary>Seconds of real time that lie at least between two passes.</summary>
    public static double mGCDelayTime { get; set; } = UsualGcDelay;

    /// <summary>Kept for reports: a pass comes by time alone.</summary>
    public static int mNeedUnloadUnusedAssetsThreshold { get; private set; }

    /// <summary>
    /// Asks for a release of memory with the next pass. What is asked for during a scene switch is dropped.
    /// </summary>
    public static void RequestCleanup(int weight)
    {
        if (TerrainHelper.IsChangingScene)
            return;
        mCleanupRequested = true;
        mCleanupWeight += weight;
    }

    /// <summary>Releases memory now: what nobody refers to, or only the runtime's own garbage.</summary>
    public static void ReleaseMemory(bool gcOnly)
    {
        (mCleanupRequested, mCleanupWeight, mLastCleanupTime) = (false, 0, GameClock.RealTime);
        if (gcOnly)
            CollectGarbage();
        else
            StartRoutine(CreateUnloadAssetsRoutine());
    }

    /// <summary>In the background: no frame waits for it.</summary>
    public static void CollectGarbage()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
        ClientLog.Info("Garbage is collected");
    }

    /// <summary>A positive delay only ever grows.</summary>
    public static void SetGcDelay(double seconds)
    {
        if (mGCDelayTime <= 0 || mGCDelayTime < seconds)
            mGCDelayTime = seconds;
    }

    public static void SetUnloadThreshold(int value) => mNeedUnloadUnusedAssetsThreshold = value;

    /// <summary>Lets go of everything that only waits to be used again, and keeps less from now on.</summary>
    public static void ShrinkCaches()
    {
        TemplateFactoryManager.CurrentInstance.Sweep(0);
        ModelResourceManager.CurrentInstance.UnloadAllUnused();
        GameDefines.TemplateIdleExpiry /= 2;
        GameDefines.ModelCacheIdleTime /= 2;
        GameDefines.ScriptInt1 = Math.Min(GameDefines.ScriptInt1, 40);
        GameDefines.ScriptInt2 = Math.Min(GameDefines.ScriptInt2, Math.Min(GameDefines.ScriptInt1, 20));
    }

    /// <summary>
    /// At the start of a scene switch. Low memory is reported by the engine: there is nothing to forget.
    /// </summary>
    public static void Reset()
    {
    }

    static void UpdateGcPolicy()
    {
        var elapsed = GameClock.RealTime - mLastCleanupTime;
        if (mGCDelayTime > elapsed)
            return;
        mLastCleanupTime = GameClock.RealTime;
        if (!mCleanupRequested)
            return;
        ClientLog.Warning("Memory is released: weight {0} in {1} s", mCleanupWeight, elapsed);
        ReleaseMemory(gcOnly: false);
    }

    static IEnumerator CreateUnloadAssetsRoutine()
    {
        (mCleanupRequested, mCleanupWeight) = (false, 0);
        var unload = Resources.UnloadUnused();
        do
        {
            yield return null;
        }
        while (!unload.IsDone);
        CollectGarbage();
        mLastCleanupTime = GameClock.RealTime;
    }

    static void ResetMemoryPolicy()
    {
        (mGCDelayTime, mNeedUnloadUnusedAssetsThreshold) = (UsualGcDelay, 100_000);
        (mCleanupWeight, mCleanupRequested, mLastCleanupTime) = (0, false, 0);
    }
}
