using System.Globalization;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The second section of the version server's answer: a table of settings. Scripts see all of it as a global.
/// </summary>
internal sealed class ServerAnswer
{
    const string TableName = "ServerAnswer";

    readonly LuaTableRef table;

    ServerAnswer(LuaTableRef table)
    {
        this.table = table;
        ServerResVersion = Integer("ServerResVersion");
        DownloadUrl = Text("DownloadUrl");
        BackupDownloadUrl = Text("BackupDownloadUrl") is { Length: > 0 } backup ? backup : null;
        AppUpdateKind = (AppUpdateKind)Integer("AppUpdateKind");
        AppUpdateArg = Text(ClientConfig.GetResourceRoot() + "AppUpdateArg");
        ErrorUploadUrl = Text("ErrorUploadUrl");
        LogUploadUrl = Text("LogUploadUrl");
        LogUploadEnabled = Integer("LogUploadEnabled") != 0;
        VersionedUrls = Integer("VersionedUrls") == 1;
        ApplyReplacement = Integer("ApplyReplacement") == 1;
        CrashReport = Integer("CrashReport") == 1;
        ReviewMethod = (ReviewMethod)Integer("ReviewMethod");
        SkipUpdate = Integer("SkipUpdate") == 1;
    }

    public int ServerResVersion { get; }

    public string? DownloadUrl { get; }

    /// <summary>Null when there is none: the main one then serves in its place.</summary>
    public string? BackupDownloadUrl { get; }

    public AppUpdateKind AppUpdateKind { get; }

    public string? AppUpdateArg { get; }

    public string? ErrorUploadUrl { get; }

    public string? LogUploadUrl { get; }

    public bool LogUploadEnabled { get; }

    public bool VersionedUrls { get; }

    public bool ApplyReplacement { get; }

    public bool CrashReport { get; }

    public ReviewMethod ReviewMethod { get; }

    public bool SkipUpdate { get; }

    /// <summary>
    /// Runs the text where it reaches nothing of the client. One without the table, or with values of another kind,
    /// raises an exception, and scripts keep the answer of before.
    /// </summary>
    public static ServerAnswer Read(string script)
    {
        var host = ScriptHost.Instance!;
        using var data = host.ReadData(System.Text.Encoding.UTF8.GetBytes(script), TableName);
        var table = data[TableName] as LuaTableRef
            ?? throw new InvalidDataException($"The version server's answer has no table {TableName}.");
        var answer = new ServerAnswer(table);
        host.UnloadModule(TableName);
        host.State.SetGlobal(TableName, table);
        return answer;
    }

    /// <summary>0 when it is missing.</summary>
    int Integer(string key) => Convert.ToInt32(table[key], CultureInfo.InvariantCulture);

    string? Text(string key) => table[key] switch
    {
        null => null,
        string text => text,
        _ => throw new InvalidDataException($"{key} in the version server's answer is no text."),
    };
}
