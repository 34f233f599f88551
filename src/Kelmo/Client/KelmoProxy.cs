using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The client driver: calls the managers every frame.</summary>
public sealed partial class KelmoProxy : ScriptComponent
{
    const double UsualGcDelay = 3600;

    static ScriptComponent? runner;

    /// <summary>The scripts have asked for a restart: from now on they are told that they reconnect.</summary>
    public static bool IsReConnect { get; set; }

    /// <summary>Errors of the engine also go to the client's log.</summary>
    public static bool m_upload_host_error { get; set; }

    /// <summary>Seconds of real time that lie at least between two passes.</summary>
    public static double mGCDelayTime { get; set; } = UsualGcDelay;

    /// <summary>Runs the routines: the driver, or an object of its own where there is none, as in tools.</summary>
    static ScriptComponent Runner
    {
        get
        {
            if (runner == null)
            {
                var holder = new SceneObject(nameof(KelmoProxy));
                Keep(holder);
                runner = holder.AddComponent<ScriptComponent>();
            }

            return runner;
        }
    }

    /// <summary>Asks for a release of memory soon.</summary>
    public static void RequestCleanup(int weight)
    {
    }

    public static void SetUnloadThreshold(int value)
    {
    }

    /// <summary>In the background: no frame waits for it.</summary>
    public static void CollectGarbage()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
        ClientLog.Info("Garbage is collected");
    }

    public static new Routine StartRoutine(IEnumerator steps) => Runner.StartRoutine(steps);

    public static new void StopRoutine(Routine routine) => Runner.StopRoutine(routine);

    /// <summary>For steps that wait for asynchronous operations or real seconds.</summary>
    public static Routine RunTimedRoutine(IEnumerator steps) => Runner.StartTimedRoutine(steps);
}
