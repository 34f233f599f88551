using System.Globalization;
using System.Text;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The second section of the version server's answer: a table of settings. Scripts see all of it as a global.
/// </summary>
internal static class ServerAnswerReader
{
    const string TableName = "ServerAnswer";
    const string ErrorUploadPath = "/error";

    /// <summary>
    /// Runs the text where it reaches nothing of the client. One without the table, or with values of another kind,
    /// raises an exception, and scripts keep the answer of before.
    /// </summary>
    public static ServerAnswer Read(string script)
    {
        var host = ScriptHost.Current!;
        using var data = host.ReadData(Encoding.UTF8.GetBytes(script), TableName);
        var table = data[TableName] as LuaTableRef
            ?? throw new InvalidDataException($"The version server's answer has no table {TableName}.");
        var answer = Read(table);
        host.UnloadModule(TableName);
        host.State.SetGlobal(TableName, table);
        return answer;
    }

    static ServerAnswer Read(LuaTableRef table) => new()
    {
        ServerResVersion = Integer(table, "ServerResVersion"),
        DownloadUrl = Text(table, "DownloadUrl"),
        BackupDownloadUrl = Text(table, "BackupDownloadUrl") is { Length: > 0 } backup ? backup : null,
        AppUpdateKind = (AppUpdateKind)Integer(table, "AppUpdateKind"),
        AppUpdateArg = Text(table, PackageLayout.ResourceRoot + "AppUpdateArg"),
        ErrorUploadUrl = Text(table, "ErrorUploadUrl") is "" ? ClientConfig.BuildLabel + ErrorUploadPath : Text(table, "ErrorUploadUrl"),
        LogUploadUrl = Text(table, "LogUploadUrl"),
        LogUploadEnabled = Integer(table, "LogUploadEnabled") != 0,
        VersionedUrls = Integer(table, "VersionedUrls") == 1,
        ApplyReplacement = Integer(table, "ApplyReplacement") == 1,
        CrashReport = Integer(table, "CrashReport") == 1,
        ReviewMethod = (ReviewMethod)Integer(table, "ReviewMethod"),
        SkipUpdate = Integer(table, "SkipUpdate") == 1,
    };

    /// <summary>0 when it is missing.</summary>
    static int Integer(LuaTableRef table, string key) => Convert.ToInt32(table[key], CultureInfo.InvariantCulture);

    static string? Text(LuaTableRef table, string key) => table[key] switch
    {
        null => null,
        string text => text,
        _ => throw new InvalidDataException($"{key} in the version server's answer is no text."),
    };
}
