using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Shows figures and errors over the picture, times named pieces of work, and holds the switches with which developers take
/// parts of the client out of the frame.
/// </summary>
public partial class StatHelper : ScriptComponent
{
    static readonly Setting<bool> enableGui = new("StatHelper.enable_gui", false);
    static readonly Setting<bool> enableGuiDetail = new("StatHelper.enable_gui_detail", false);
    static readonly Setting<bool> displayPerformance = new("StatHelper.display_stats_performance", false);
    static readonly Setting<bool> showMemory = new("StatHelper.ShowMemory", false);
    static readonly Setting<bool> logFrameRate = new("StatHelper.LogFrameRate", false);

    static readonly ClientValue<bool> effectsSkipped = new(false);

    public bool m_enable_gui;

    /// <summary>The overlay lists the named timers.</summary>
    public bool m_enable_gui_detail;

    public bool m_display_stats_performance;

    /// <summary>The graph draws only while this is on, and each new scene gets it.</summary>
    public bool enableFpsPanel;

    /// <summary>The driver calls the scripts' frame function.</summary>
    public bool mLuaMgrUpdate = true;

    /// <summary>The driver calls the managers.</summary>
    public bool mKelmoUpdate = true;

    /// <summary>Scripts count here; when they reach <see cref="count_frame"/>, it is logged and they begin anew.</summary>
    public float count_Fps;

    public float count_frame = 1;
    public bool start_count;

    bool showsMemory = true;
    bool warnsOfSlowFrames = true;

    /// <summary>While on, nothing is seen of new effects.</summary>
    internal static bool EffectsSkipped => effectsSkipped.Value;

    /// <summary>On an object of its own that outlives scene loads.</summary>
    public static StatHelper Current => ClientParts.Component<StatHelper>();

    public void SetLuaMgrUpdate(bool value) => mLuaMgrUpdate = value;

    public void SetKelmoUpdate(bool value) => mKelmoUpdate = value;

    public bool IsGuiEnabled() => m_enable_gui;

    public void SetGuiEnabled(bool value) => m_enable_gui = value;

    public bool IsGuiDetailEnabled() => m_enable_gui_detail;

    public void SetGuiDetailEnabled(bool value) => m_enable_gui_detail = value;

    public void SetStatsPerformanceDisplayed(bool value) => m_display_stats_performance = value;

    public void SetMemoryDisplayed(bool value) => showsMemory = value;

    public void SetSlowFrameWarning(bool value) => warnsOfSlowFrames = value;

    public void SetEffectsSkipped(bool value) => effectsSkipped.Value = value;

    public bool AreEffectsSkipped() => EffectsSkipped;

    /// <summary>Whether the log takes lines of the debug level.</summary>
    public void SetSwitchA(bool value)
    {
        ClientLog.Info("Debug lines: {0}", value);
        ClientLog.DebugEnabled = value;
    }

    public bool GetSwitchA() => ClientLog.DebugEnabled;

    public bool IsFpsPanelEnabled() => enableFpsPanel;

    public void SetFpsPanelEnabled(bool value)
    {
        enableFpsPanel = value;
        if (value)
            StaticPanel.Show();
        else
            StaticPanel.Hide();
    }

    /// <summary>After the switches were loaded.</summary>
    internal void FollowSwitches()
    {
        (m_enable_gui, m_enable_gui_detail, m_display_stats_performance) =
            (enableGui, enableGuiDetail, displayPerformance);
        (showsMemory, warnsOfSlowFrames) = (showMemory, logFrameRate);
    }
}
