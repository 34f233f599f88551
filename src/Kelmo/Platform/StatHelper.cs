using Kelmo.Engine;

namespace Kelmo;

/// <summary>Debug switches that others consult, and the collector of error reports.</summary>
public class StatHelper : ScriptComponent
{
    /// <summary>Reported errors are shown.</summary>
    internal static readonly Setting<bool> PrintsErrors = new("StatHelper.ErrorPrint", false);

    /// <summary>Errors of scripts are uploaded.</summary>
    internal static readonly Setting<bool> UploadsScriptErrors = new("StatHelper.upload_lua_error", false);

    static readonly Setting<bool> enableGui = new("StatHelper.enable_gui", false);
    static readonly Setting<bool> enableGuiDetail = new("StatHelper.enable_gui_detail", false);
    static readonly Setting<bool> displayPerformance = new("StatHelper.display_stats_performance", false);
    static readonly Setting<bool> showMemory = new("StatHelper.ShowMemory", false);
    static readonly Setting<bool> logFrameRate = new("StatHelper.LogFrameRate", false);

    static readonly ClientValue<bool> effectsSkipped = new(false);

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

    /// <summary>While on, nothing is seen of new effects.</summary>
    internal static bool EffectsSkipped
    {
        get => effectsSkipped.Value;
        set => effectsSkipped.Value = value;
    }

    /// <summary>On an object of its own that outlives scene loads.</summary>
    public static StatHelper CurrentInstance() => ClientParts.Component<StatHelper>();

    public void SetMemoryDisplayed(bool value) => ShowsMemory = value;

    public void SetSlowFrameWarning(bool value) => WarnsOfSlowFrames = value;

    /// <summary>After the switches were loaded.</summary>
    internal void FollowSwitches()
    {
        (m_enable_gui, m_enable_gui_detail, m_display_stats_performance) =
            (enableGui, enableGuiDetail, displayPerformance);
        SetMemoryDisplayed(showMemory);
        SetSlowFrameWarning(logFrameRate);
    }
}
