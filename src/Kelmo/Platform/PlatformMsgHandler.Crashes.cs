/*
 * Reads crash settings from Lua tables and keeps them in static state. ReadCrashConfig runs the
 * crash script and has to come before initData if an id from that script is to replace the
 * built-in one. Init calls ReadCrashSwitches, which takes two switches from the platform table and
 * starts the host's crash reports when the own switch is on. An exception while a value is read is
 * logged, and the value stays what it was.
 */
using System.Globalization;
using Kelmo.Lua;

namespace Kelmo;

public sealed partial class PlatformMsgHandler
{
    const string PlatformSwitches = "PlatformTable.common";
    const string CrashConfigFile = "platform/crashConfig.lua";
    const string CrashTable = "CrashConfig.Report";

    static readonly ClientValue<bool> hasReadCrashConfig = new(false);

    static readonly Setting<bool> opensCrashReport = new("PlatformMsgHandler.is_open_crash_report", false);

    /// <summary>Of an outside crash service. The client starts none: it only says so in its log.</summary>
    public static bool is_open_crash_report
    {
        get => opensCrashReport.Value;
        set => opensCrashReport.Value = value;
    }

    static readonly Setting<bool> opensOwnCrashReport = new("PlatformMsgHandler.is_open_own_crash_report", false);

    /// <summary>Has the host report crashes.</summary>
    public static bool is_open_own_crash_report
    {
        get => opensOwnCrashReport.Value;
        set => opensOwnCrashReport.Value = value;
    }

    /// <summary>Kept for the host's dialogs.</summary>
    internal static readonly Setting<bool> ShowsDialogs = new("PlatformMsgHandler.is_pop_window", true);

    static readonly ClientValue<string?> crashReportAppID = new(default(string?));

    public static string? CrashReportAppID
    {
        get => crashReportAppID.Value;
        private set => crashReportAppID.Value = value;
    }

    public static void InitCrashReport()
    {
    }

    /// <summary>The crash service's id of this client, as built or as the crash configuration says.</summary>
    public static void initData()
    {
        // The built-in id is set first, so it remains when no configuration was read or the script
        // gives no id.
        CrashReportAppID = FixedKeys.CrashReportApp;
        if (!hasReadCrashConfig.Value)
            return;
        // A property cannot be passed by ref, so the id takes the way through a local.
        var id = CrashReportAppID;
        ReadConfigString("ACrashReportAppID", ref id);
        CrashReportAppID = id;
    }

    public static void ReadCrashConfig()
    {
        try
        {
            RunCrashConfig(FileHelper.ReadBytes(CrashConfigFile));
            // Reached only when the script was found and ran without throwing; initData looks for
            // the id in the table only then.
            hasReadCrashConfig.Value = true;
            return;
        }
        catch (Exception exception)
        {
            ClientLog.Info(
                "Load crashConfig error, try to reload crashConfig from asset : {0}", exception.Message);
        }

        // Tried when the first copy was missing or threw while running. An exception here is
        // logged as well and does not reach the caller.
        try
        {
            RunCrashConfig(FileHelper.ReadPackageBytes(CrashConfigFile));
        }
        catch (Exception exception)
        {
            ClientLog.Info("Load crashConfig error, stop the game : {0}", exception.Message);
        }
    }

    /// <summary>
    /// Turns a missing script into an exception, so that ReadCrashConfig handles a null result and
    /// a failing script in the same catch.
    /// </summary>
    static void RunCrashConfig(byte[]? script) => ScriptHost.Current!.DoBufferOnce(
        script ?? throw new FileNotFoundException($"There is no {CrashConfigFile}."), CrashConfigFile);

    /// <summary>
    /// A key with dots names a table inside the crash configuration; what follows the last one stays the key.
    /// </summary>
    internal static string GetTableName(ref string key)
    {
        // For "a.b.c" the table is "CrashConfig.Report.a.b" and the key becomes "c". Without a dot
        // the index is -1, so the table is "CrashConfig.Report" and the slice from 0 leaves the
        // key whole.
        var dot = key.LastIndexOf('.');
        var table = dot < 0 ? CrashTable : $"{CrashTable}.{key[..dot]}";
        key = key[(dot + 1)..];
        return table;
    }

    static void ReadConfigString(string key, ref string? value)
    {
        try
        {
            // GetTableName shortens the key in place, so it must run before the key is looked up
            // in the table.
            using var table = ScriptHost.Current!.GetTable(GetTableName(ref key));
            value = table![key]!.ToString();
        }
        catch (Exception exception)
        {
            ClientLog.Info("Read Config Error; {0}", exception.Message);
        }
    }

    static void ReadCrashSwitches()
    {
        is_open_own_crash_report = ReadPlatformConfigBool("open_own_crash_report", is_open_own_crash_report);
        ClientLog.Info("PlatformMsgHandler Init, is_open_own_crash_report: {0}", is_open_own_crash_report);
        if (is_open_own_crash_report)
        {
            ClientLog.Info("open_own_crash_report");
            AndroidBridge.StartCrashReport();
        }

        is_open_crash_report = ReadPlatformConfigBool("open_crash_report", is_open_crash_report);
        ClientLog.Info("PlatformMsgHandler Init, is_open_crash_report: {0}", is_open_crash_report);
        if (is_open_crash_report && !ClientConfig.IsDebugBuild)
            ClientLog.Info("is_open_crash_report");
    }

    /// <summary>What cannot be read leaves the switch as it is.</summary>
    static bool ReadPlatformConfigBool(string key, bool value)
    {
        try
        {
            using var table = ScriptHost.Current!.GetTable(PlatformSwitches);
            // Any number but 0 switches on. A null entry converts to 0 and so switches off, while
            // a missing table or text that is no number throws and keeps the given value.
            return Convert.ToInt32(table![key]!, CultureInfo.InvariantCulture) != 0;
        }
        catch (Exception exception)
        {
            ClientLog.Info("Read Config Error: {0}", exception.Message);
            return value;
        }
    }
}
