using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Runs the package's configuration scripts. One that is missing or broken leaves the settings as they are.
/// </summary>
public static class SettingsScripts
{
    /// <summary>Of a game's physics, in seconds: most games have few bodies and want many frames.</summary>
    public const float FixedStep = 0.2f;

    const string SettingsTable = "Settings";
    const string SwitchesTable = "Switches";

    static readonly Setting<bool> tracksObjects = new("LuaObjectTranslator.ObjectTracking", false);

    public static void Load()
    {
        if (ScriptHost.Current == null)
            _ = new ScriptHost();
        LoadSettings();
        LoadSwitches();
        if (ResourceIndexManager.DirectFileRead)
            LoadSettings();
        Follow();
    }

    public static void LoadSettings()
    {
        if (Run(PackageLayout.Settings, SettingsTable, ResourceIndexManager.DirectFileRead) is { } values)
            Kelmo.SettingsTable.UseSettings(new(new Dictionary<string, IReadOnlyDictionary<string, object?>> { [""] = values }));
        ReviewModeSettings.ReviewMethod = (ReviewMethod)ReviewModeSettings.Configured.Value;
        StopDownloadsOfFullClient();
        ClientLog.Info(
            "No version store: {0}, scene download: {1}, download on demand: {2}, review method: {3}",
            ClientConfig.NoVersionStore.Value, ClientConfig.SceneDownload.Value, ClientConfig.OnDemandDownload.Value,
            ReviewModeSettings.ReviewMethod);
        ClientLog.Info(
            "Client {0}, channel {1}, build {2}",
            ClientConfig.ClientLabel.Value, ClientConfig.ChannelName.Value, ClientConfig.BuildLabel.Value);
    }

    /// <summary>
    /// To be called again when the resource index has opened: before that nobody knows what the client holds.
    /// </summary>
    internal static void StopDownloadsOfFullClient()
    {
        if (StoredVersions.Current.GetResourceVersion() == (int)ResourceLevel.RLT_FULL_3)
            ClientConfig.SceneDownload.Value = ClientConfig.OnDemandDownload.Value = false;
    }

    static void LoadSwitches()
    {
        var name = ClientConfig.IsDebugBuild ? PackageLayout.DebugSwitches : PackageLayout.Switches;
        ClientLog.Info("Switches: {0}", name);
        if (Run(name, SwitchesTable, isStored: false) is not { } subjects)
            return;
        Kelmo.SettingsTable.UseSwitches(new(subjects
            .Where(static subject => subject.Value is LuaTableRef)
            .ToDictionary(static subject => subject.Key, static subject => ValuesOf((LuaTableRef)subject.Value!))));
    }

    /// <summary>What the switches set going at once.</summary>
    static void Follow()
    {
        ClientLog.FollowSwitches();
        StatHelper.Current.FollowSwitches();
        if (tracksObjects)
            LuaObjectTranslator.ResetObjectTracking();
        GameClock.FixedStep = FixedStep;
        ClientLog.Info("Log: {0}, direct file read: {1}", ClientLog.LogEnabled, ResourceIndexManager.DirectFileRead.Value);
    }

    /// <summary>The values of the table that a script fills; null when there is none.</summary>
    static IReadOnlyDictionary<string, object?>? Run(string path, string table, bool isStored)
    {
        var host = ScriptHost.Current!;
        try
        {
            host.UnloadModule(table);
            var script = Read(path, isStored);
            host.State.RunBriefly(() => host.DoBufferOnce(script, path));
            using var values = host.State.GetTable(table) ?? throw new KeyNotFoundException($"It has no table {table}.");
            return ValuesOf(values);
        }
        catch (Exception exception)
        {
            ClientLog.Info("{0} does not count: {1}", path, exception.Message);
            return null;
        }
    }

    /// <summary>Only the package masks its texts: a copy in persistent storage is plain.</summary>
    static byte[] Read(string path, bool isStored)
    {
        if (isStored && File.Exists(ClientPaths.PersistentPath(path)) && FileHelper.ReadBytes(path) is { } stored)
            return stored;
        var script = FileHelper.ReadPackageBytes(path)
            ?? throw new FileNotFoundException($"The package has no {path}.");
        ResourceCipherConfig.Current.UnmaskText(script);
        return script;
    }

    static IReadOnlyDictionary<string, object?> ValuesOf(LuaTableRef table) =>
        table.FieldNames().ToDictionary(static name => name, name => table[name]);
}
