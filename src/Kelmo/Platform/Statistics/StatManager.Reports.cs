using Kelmo.Engine;

namespace Kelmo;

// What goes to the statistics log.
public partial class StatManager
{
    static readonly Setting<bool> reportsRegularly = new("StatManager.MemoryStats", false);
    static readonly Setting<int> reportInterval = new("StatManager.MemoryStatsPeriod", 25);
    static readonly ClientValue<float> lastReport = new(0);

    readonly ObjectSnapshot snapshot = new();

    /// <summary>One line for the statistics, with the memory in use.</summary>
    public void LogStatEvent(string? text)
    {
        if (ClientLog.StatisticsEnabled)
            ClientLog.StatLog("{0}; memory: {1}", text, GetDeviceMemoryUsage());
    }

    /// <summary>
    /// Timers, memory and objects, as far as they are switched on. Not more often than the settings say, unless it is
    /// <paramref name="force">wanted now</paramref>: then it also counts components.
    /// </summary>
    public void LogReport(bool force = false)
    {
        var now = GameClock.RealTime;
        if (!force && (!reportsRegularly || now - lastReport.Value <= reportInterval))
            return;
        lastReport.Value = now;
        var loaded = LoadedObjects.Find();
        if (force)
        {
            ClientLog.StatLog("The process takes {0} MB", Environment.WorkingSet >> 20);
            ClientLog.StatLog(
                "Managed heap: {0} MB, Lua: {1} MB", GC.GetTotalMemory(forceFullCollection: false) >> 20, GetLuaMemory() >> 10);
            loaded.LogComponents();
        }

        if (timingEnabled)
            LogTimers();
        if (ClientLog.StatisticsEnabled)
        {
            loaded.LogMemory(GetLuaMemory() * 1024L);
            loaded.LogTextures();
            loaded.LogObjects();
        }

        ClientLog.StatLog("----");
    }

    /// <summary>Remembers what is loaded, once nothing is left that nobody needs. A snapshot that is held stays.</summary>
    public void TakeObjectSnapshot() => snapshot.Take();

    /// <summary>Lists what has been loaded since the snapshot and is still there, and lets the snapshot go.</summary>
    public void CompareObjectSnapshot() => snapshot.Compare();

    internal static void LogTextures() => LoadedObjects.Find().LogTextures();

    static void LogTimers()
    {
        ClientLog.StatLog("Frame {0}; times in microseconds, of which a frame has 16667:", GameClock.FrameCount);
        foreach (var timer in sections.Value.Values)
            ClientLog.StatLog(timer.Report());
    }
}
