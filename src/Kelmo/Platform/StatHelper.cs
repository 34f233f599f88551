using Kelmo.Engine;

namespace Kelmo;

/// <summary>Debug switches that others consult, and the collector of error reports.</summary>
public class StatHelper : ScriptComponent
{
    static StatHelper? instance;

    /// <summary>Reported errors are shown.</summary>
    public static bool mErrorPrint;

    /// <summary>Errors of scripts are uploaded.</summary>
    public static bool m_upload_lua_error;

    public bool m_enable_gui;
    public bool m_enable_gui_detail;
    public bool m_display_stats_performance;

    /// <summary>The driver calls the scripts' frame function.</summary>
    public bool mLuaMgrUpdate = true;

    /// <summary>The driver calls the managers.</summary>
    public bool mKelmoUpdate = true;

    /// <summary>Each scene gets the graph of the frame rate.</summary>
    internal bool ShowsFrameGraph { get; set; }

    internal bool ShowsMemory { get; private set; } = true;

    internal bool WarnsOfSlowFrames { get; private set; } = true;

    /// <summary>Debug lines are written only while this is on.</summary>
    internal static bool DebugLog { get; set; }

    /// <summary>While on, nothing is seen of new effects.</summary>
    internal static bool EffectsSkipped { get; set; }

    /// <summary>On an object of its own that outlives scene loads.</summary>
    public static StatHelper CurrentInstance()
    {
        if (instance == null)
        {
            var holder = new SceneObject(nameof(StatHelper));
            Keep(holder);
            instance = holder.AddComponent<StatHelper>();
        }

        return instance;
    }

    public void SetMemoryDisplayed(bool value) => ShowsMemory = value;

    public void SetSlowFrameWarning(bool value) => WarnsOfSlowFrames = value;

    /// <summary>Every error line of the log arrives here, from any thread.</summary>
    internal static void ReportError(string tag, string? message, bool upload)
    {
    }
}
