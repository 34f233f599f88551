/*
 * Fills the client's settings from two script tables, Settings and Switches. Load makes sure of a
 * script host, then runs and reads the settings script and after it the one of the switches. One
 * switch, ResourceIndexManager.DirectFileRead, acts back on the first half: when it is on, the
 * settings are read again and may then come from persistent storage. The methods that read a
 * switch catch their own errors and leave the value alone, so a bad switch costs only itself,
 * while a bad setting also costs those after it.
 */
using System.Globalization;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

public static partial class ClientConfig
{
    /// <summary>
    /// Serves both as the module to unload and as the path of the table to read, so the script has
    /// to use this very name.
    /// </summary>
    const string SettingsTable = "Settings";
    const string SwitchesTable = "Switches";
    const char KeySeparator = '.';

    /// <summary>
    /// Runs the package's configuration scripts. What is missing or broken there leaves the values as they are.
    /// </summary>
    public static void Load()
    {
        // The methods below take the host from ScriptHost.Instance and not from here, so the
        // constructor is counted on to set it.
        var host = ScriptHost.Instance ?? new ScriptHost();
        host.UnloadModule(SettingsTable);
        LoadSettings();
        host.UnloadModule(SwitchesTable);
        LoadSwitchScript();
        LoadSwitches();
    }

    /// <summary>The first value of the wrong kind ends the reading.</summary>
    public static void LoadSettings()
    {
        try
        {
            // The switch behind this flag is read only after the settings, which is why
            // LoadSwitches calls this method again when it is on.
            Run(PackageLayout.Settings, ResourceIndexManager.mDirectFileRead);
            using var settings = TableAt(SettingsTable);
            // Each assignment counts at once. If ReviewMethod is the text "x", the entries from
            // here to NoVersionStore are new, while ReviewMethod and those after it keep their old
            // values.
            mScriptSource = ToInteger(settings["ScriptSource"]);
            mChannelName = ToText(settings, "ChannelName");
            mClientLabel = ToText(settings, "ClientLabel");
            mBuildLabel = ToText(settings, "BuildLabel");
            mVersionServerUrl = ToText(settings, "VersionServerUrl");
            var backup = ToText(settings, "BackupVersionServerUrl");
            // An empty address counts as none, so the backup is never empty while the main address
            // is set.
            mBackupVersionServerUrl = string.IsNullOrEmpty(backup) ? mVersionServerUrl : backup;
            mRequestTag = ToText(settings, "RequestTag");
            // On only at 1. A missing entry is nil, which ToInteger makes 0, so it means off and
            // does not end the reading.
            mNoVersionStore = ToInteger(settings["NoVersionStore"]) == 1;
            mReviewMethod = ToInteger(settings["ReviewMethod"]);
            ReviewModeSettings.ReviewMethod = (ReviewMethod)mReviewMethod;
            mSceneDownload = ToInteger(settings["SceneDownload"]) == 1;
            mOnDemandDownload = ToInteger(settings["OnDemandDownload"]) == 1;
            mWebLogUrl = ToText(settings, "WebLogUrl");
        }
        catch (Exception exception)
        {
            ClientLog.Info("The settings end early: {0}", exception.Message);
        }

        // Stands after the try so that it also works on an early end, when the lines above may
        // already have turned the downloads on.
        StopDownloadsOfFullClient();
        ClientLog.Info(
            "No version store: {0}, scene download: {1}, download on demand: {2}, review method: {3}",
            mNoVersionStore, mSceneDownload, mOnDemandDownload, mReviewMethod);
        ClientLog.Info("Client {0}, channel {1}, build {2}", mClientLabel, mChannelName, mBuildLabel);
    }

    /// <summary>
    /// To be called again when the resource index has opened: before that nobody knows what the client holds.
    /// </summary>
    internal static void StopDownloadsOfFullClient()
    {
        // Only ever turns the two flags off; below the full level they keep what the settings
        // said.
        if (GetResourceVersion() == (int)ResourceLevel.RLT_FULL_3)
            mSceneDownload = mOnDemandDownload = false;
    }

    public static void LoadSwitchScript()
    {
        var name = IsDebugBuild ? PackageLayout.DebugSwitches : PackageLayout.Switches;
        ClientLog.Info("Switches: {0}", name);
        try
        {
            // Switches come from the package alone: with false, a copy in persistent storage is
            // not even looked for.
            Run(name, maybePersistent: false);
        }
        catch (Exception exception)
        {
            // The failure stops here and LoadSwitches still runs. Where a table is missing, its
            // switches then get the fallback given in their calls.
            ClientLog.Info("{0} does not run: {1}", name, exception.Message);
        }
    }

    public static void LoadSwitches()
    {
        ClientLog.Info("Reading the switches");
        var statistics = StatHelper.CurrentInstance();
        StatHelper.mErrorPrint = Switch("StatHelper.ErrorPrint", StatHelper.mErrorPrint);
        ClientLog.ScriptSwitch = Switch("ClientLog.ScriptSwitch", false);
        StatHelper.m_upload_lua_error = Switch("StatHelper.upload_lua_error", false);
        KelmoProxy.m_upload_host_error = Switch("KelmoProxy.upload_host_error", false);
        ClientLog.Info(
            "Upload of errors: host {0}, scripts {1}", KelmoProxy.m_upload_host_error, StatHelper.m_upload_lua_error);
        ClientLog.RemoteLogEnabled = Switch("ClientLog.RemoteLogEnabled", false);
        PlatformMsgHandler.is_open_crash_report = Switch("PlatformMsgHandler.is_open_crash_report", false);
        PlatformMsgHandler.is_open_own_crash_report = Switch("PlatformMsgHandler.is_open_own_crash_report", false);
        PlatformMsgHandler.is_pop_window = Switch("PlatformMsgHandler.is_pop_window", true);
        ClientLog.FileLogEnabled = Switch("ClientLog.FileLogEnabled", false);
        ClientLog.AgentLogEnabled = Switch("ClientLog.AgentLogEnabled", false);
        ResourceIndexManager.mDirectFileRead = Switch("ResourceIndexManager.DirectFileRead", false);
        ClientLog.Info("Direct file read: {0}", ResourceIndexManager.mDirectFileRead);
        if (ResourceIndexManager.mDirectFileRead)
        {
            // The flag can be on only if its table was just read, so a host exists. The module is
            // unloaded so that the script runs anew, now from persistent storage if a copy lies
            // there. Where that copy breaks off, the values of the first reading stay.
            ScriptHost.Instance!.UnloadModule(SettingsTable);
            LoadSettings();
        }

        ResourceIndexManager.mVerifyMd5 = Switch("ResourceIndexManager.VerifyMd5", true);
        // The timeout cannot be set to 0, since ReadInt passes over it: 0 and a missing entry both
        // give 120, while 30 gives 30.
        ResourceIndexManager.mDownloadTimeout = Number("ResourceIndexManager.DownloadTimeout", 120);
        if (ClientLog.RemoteLogEnabled)
            ConnectRemoteLog();
        // On at exactly 1; 0, 2 and a missing entry are off.
        statistics.m_enable_gui = Number("StatHelper.enable_gui", 0) == 1;
        statistics.m_enable_gui_detail = Number("StatHelper.enable_gui_detail", 0) == 1;
        var delay = 0.0;
        ReadDouble("KelmoProxy.GCDelayTime", ref delay);
        // Scripts can lengthen the delay but not shorten it: if it is 10, an entry of 4 leaves 10
        // and one of 25 gives 25. A missing entry reads as 0 and loses to any positive delay.
        KelmoProxy.mGCDelayTime = Math.Max(delay, KelmoProxy.mGCDelayTime);
        statistics.m_display_stats_performance = Number("StatHelper.display_stats_performance", 0) == 1;
        statistics.SetMemoryDisplayed(Number("StatHelper.ShowMemory", 0) == 1);
        statistics.SetSlowFrameWarning(Number("StatHelper.LogFrameRate", 0) == 1);
        StatManager.MemoryStats = Switch("StatManager.MemoryStats", StatManager.MemoryStats);
        StatManager.TimingEnabled = Switch("StatManager.TimingEnabled", StatManager.TimingEnabled);
        StatManager.StatisticsLog = Switch("StatManager.StatisticsLog", StatManager.StatisticsLog);
        StatManager.MemoryStatsPeriod = Number("StatManager.MemoryStatsPeriod", StatManager.MemoryStatsPeriod);
        ClientLog.LogEnabled = Switch("ClientLog.LogEnabled", false);
        ClientLog.Info("Log: {0}", ClientLog.LogEnabled);
        // The field itself is passed, so a missing entry or a 0 keeps its default.
        ReadInt("ClientConfig.WorkerStackSize", ref mWorkerStackSize);
        ReadInt("ClientConfig.EffectLoadMode", ref mEffectLoadMode);
        ReadInt("ClientConfig.UpdateCheckMode", ref mUpdateCheckMode);
        ReadString("ClientConfig.LoadingBackgrounds", ref mLoadingBackgrounds);
        // An action and not a stored setting: each reading that finds 1 here resets the tracking.
        if (Number("LuaObjectTranslator.ObjectTracking", 0) == 1)
            LuaObjectTranslator.ResetObjectTracking();
        mScriptSwitch = Switch("ClientConfig.ScriptSwitch", mScriptSwitch);
        // Not a switch: the value is fixed in the code and set again at each reading.
        GameClock.FixedStep = 0.2f;
        ResourceIndexManager.mIndexMaintenance =
            Switch("ResourceIndexManager.IndexMaintenance", ResourceIndexManager.mIndexMaintenance);
    }

    /// <summary>
    /// On only when the switch is 1; a missing one is off. What is no number leaves the value as it is.
    /// </summary>
    public static void ReadBool(string keyPath, ref bool value)
    {
        try
        {
            // Rounding comes before the comparison, so 1.4 is on and 2 is off. A missing table
            // throws in Read and ends in the catch, unlike a missing entry.
            value = ToInteger(Read(keyPath)) == 1;
        }
        catch (Exception exception)
        {
            ClientLog.Info("The switch {0} stays {1}: {2}", keyPath, value, exception.Message);
        }
    }

    /// <summary>A missing switch, and one that is 0, leaves the value as it is.</summary>
    public static void ReadInt(string keyPath, ref int value)
    {
        try
        {
            // "var" matches whatever comes, so "not 0" is the only test. As nil converts to 0 too,
            // a missing entry and a written 0 cannot be told apart.
            if (ToInteger(Read(keyPath)) is var number and not 0)
                value = number;
        }
        catch (Exception exception)
        {
            ClientLog.Warning("The number {0} stays {1}: {2}", keyPath, value, exception.Message);
        }
    }

    /// <summary>0 when it is missing.</summary>
    public static void ReadDouble(string keyPath, ref double value)
    {
        try
        {
            // Unlike ReadInt, this writes the 0 of a missing entry over the value, so a caller
            // with a default has to guard it, as LoadSwitches does with Math.Max.
            value = Convert.ToDouble(Read(keyPath), CultureInfo.InvariantCulture);
        }
        catch (Exception exception)
        {
            ClientLog.Info("The number {0} stays {1}: {2}", keyPath, value, exception.Message);
        }
    }

    public static void ReadString(string keyPath, ref string value)
    {
        try
        {
            // Nil has to be left out here, for Convert.ToString would make an empty text of it and
            // wipe out the default. Numbers are accepted and become text.
            if (Read(keyPath) is { } text)
                value = Convert.ToString(text, CultureInfo.InvariantCulture)!;
        }
        catch (Exception)
        {
            // Without a text there is nothing to say: the value stays.
        }
    }

    /// <summary>The table that holds a switch; its key is left.</summary>
    public static string SplitKeyPath(ref string keyPath)
    {
        // Cuts at the last separator: "StatHelper.ErrorPrint" gives the table
        // "Switches.StatHelper" and leaves "ErrorPrint". Without a separator, end is -1: the table
        // is "Switches" and the key stays whole.
        var end = keyPath.LastIndexOf(KeySeparator);
        var table = end < 0 ? SwitchesTable : SwitchesTable + KeySeparator + keyPath[..end];
        keyPath = keyPath[(end + 1)..];
        return table;
    }

    /// <summary>An entry of the settings that the client has no field for; null when it is missing.</summary>
    internal static object? ReadSetting(string key)
    {
        // A using accepts null, so a missing host or table also ends in null and not in an
        // exception.
        using var settings = ScriptHost.Instance?.GetTable(SettingsTable);
        return settings?[key];
    }

    static void ConnectRemoteLog()
    {
        var address = "";
        ReadString("RemoteLogClient.Address", ref address);
        RemoteLogClient.Instance.Connect(address, Number("RemoteLogClient.Port", 0));
    }

    /// <summary>
    /// Works on its own copy of the value, so the result can go anywhere, not just into a variable
    /// that can be passed by ref. The second argument survives only a failed reading; a missing
    /// entry in an existing table is off.
    /// </summary>
    static bool Switch(string keyPath, bool value)
    {
        ReadBool(keyPath, ref value);
        return value;
    }

    static int Number(string keyPath, int value)
    {
        ReadInt(keyPath, ref value);
        return value;
    }

    static object? Read(string keyPath)
    {
        // The split must come first, since it shortens keyPath to the bare key that the next line
        // looks up. Only this method's copy changes, so the callers' messages still name the full
        // path.
        using var table = TableAt(SplitKeyPath(ref keyPath));
        return table[keyPath];
    }

    /// <summary>Only the package masks its texts: a copy in persistent storage is plain.</summary>
    static void Run(string path, bool maybePersistent)
    {
        byte[]? script;
        if (maybePersistent && File.Exists(ClientUtil.PersistentPath(path)))
        {
            script = FileHelper.ReadBytes(path);
        }
        else
        {
            // A missing script becomes an exception, which both callers catch and log.
            script = FileHelper.ReadPackageBytes(path)
                ?? throw new FileNotFoundException($"The package has no {path}.");
            // Changes the bytes in place. Without it the host would be given masked text.
            ResourceCipherConfig.UnmaskText(script);
        }

        var host = ScriptHost.Instance!;
        host.State.RunBriefly(() => host.DoBufferOnce(script, path));
    }

    /// <summary>
    /// Makes a missing table an exception, which the reading methods take as "keep the value". The
    /// caller owns the reference and disposes of it.
    /// </summary>
    static LuaTableRef TableAt(string path) =>
        ScriptHost.Instance!.State.GetTable(path) ?? throw new KeyNotFoundException($"There is no table {path}.");

    /// <summary>Numbers are rounded; a text must be a whole number; nil is 0.</summary>
    static int ToInteger(object? value) => Convert.ToInt32(value, CultureInfo.InvariantCulture);

    /// <summary>
    /// Stricter than ToInteger: nil passes as null, but a number where a text belongs throws and so
    /// ends the reading of the settings.
    /// </summary>
    static string? ToText(LuaTableRef settings, string key) => settings[key] switch
    {
        null => null,
        string text => text,
        _ => throw new InvalidCastException($"{key} is no text."),
    };
}
