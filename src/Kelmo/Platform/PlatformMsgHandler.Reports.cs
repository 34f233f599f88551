/*
 * Sends two kinds of report to servers and writes the engine's crash reports to disk. WebLog needs
 * the player's confirmation and marks the installation as reported in StoredVersions; the
 * PrivacyConfirm message sets the confirmation and then calls it. StartPostUpload posts device
 * details and the log's end if the server's answer allows it, and a flag stops a second upload in
 * the same run. BackUpDumpFile shares no state with either.
 */
using Kelmo.Engine;

namespace Kelmo;

public sealed partial class PlatformMsgHandler
{
    const string LastLog = "last_client.log";
    /// <summary>
    /// 4 &lt;&lt; 20 is 4,194,304 bytes, or 4 MiB.
    /// </summary>
    const int LogBytes = 4 << 20;
    const int WebLogSeconds = 10;
    const int UploadMilliseconds = 60_000;

    static readonly Setting<string?> webLogUrl = new("WebLogUrl", null);

    /// <summary>How the server for logs knows the game; its name, unless they say otherwise.</summary>
    static readonly Setting<string?> logAppName = new("log_app_name", null), logGame = new("log_game", null);

    static readonly ClientValue<bool> is_upload_last_log = new(false);

    static StoredVersions Versions => StoredVersions.Current;

    /// <summary>Reports the first start of an installation, once; the answer does not matter.</summary>
    public static void WebLog()
    {
        // The id is not logged: the log is uploaded.
        var uid = privacyConfirm ? PlatformInfo.Current.GetClientUid() : "";
        ClientLog.Info("PlatformMsgHandler WebLog, client_uid: {0}", uid.Length > 0 ? "***" : "");
        // Leaves before the installation is marked as reported, so a call after the confirmation
        // can still send.
        if (uid.Length == 0)
        {
            ClientLog.Info("PlatformMsgHandler WebLog client_uid is empty");
            return;
        }

        if (Versions.IsWebLogSent())
        {
            ClientLog.Info("PlatformMsgHandler WebLog log before");
            return;
        }

        var request = new HttpFormRequest();
        request.SetUrl(webLogUrl.Value ?? "");
        request.SetField("ditch_name", Uri.EscapeDataString(ClientConfig.ChannelName.Value ?? ""));
        request.SetField("client_uid", Uri.EscapeDataString(uid));
        request.SetField("client_type", Uri.EscapeDataString(PlatformInfo.Current.GetDeviceModel()));
        request.SetField("ac", "init_loading");
        request.SetTimeout(WebLogSeconds);
        request.SetAttemptCount(3);
        request.Send();
        Versions.SetWebLogSent(1);
        ClientLog.Info("PlatformMsgHandler WebLog success");
    }

    /// <summary>Uploads the end of the last run's log, at most once a run.</summary>
    public void StartPostUpload(string? userName)
    {
        if (is_upload_last_log.Value)
            return;
        // A refusal does not set the flag, so a later call in the same run asks again.
        if (!ServerAnswer.Current.LogUploadEnabled)
        {
            ClientLog.Info("The server does not want the log.");
            return;
        }

        var info = PlatformInfo.Current;
        var form = new WebForm { IsMultipart = true };
        form.AddField("appName", NameOr(logAppName));
        form.AddField("appVersion", Versions.GetAppVersion().ToString());
        form.AddField("client_uid", info.GetClientUid());
        form.AddField("deviceInfo", info.GetDeviceModel());
        form.AddField("ditch_name", ClientConfig.ChannelName.Value);
        form.AddField("fileType", "log");
        form.AddField("game", NameOr(logGame));
        // 2G is asked first and wins over wifi; 3G and 4G both end up as "default".
        form.AddField("netType", info.Is2GNetwork() ? "2g" : info.IsWifiNetwork() ? "wifi" : "default");
        form.AddField("problemMsg", "log upload");
        form.AddField("platUserName", userName);
        var log = ClientPaths.PersistentPath(LastLog);
        // Without a log from the last run the form still goes out, only with no file in it.
        if (File.Exists(log))
            form.AddFile("clientLog", LogFile.ReadEnd(log, LogBytes), "clientLog.dat");
        HttpWorkerPool.Current.Request(
            ServerAnswer.Current.LogUploadUrl ?? "", static _ => { }, UploadMilliseconds, 1, form);
        // Set after the request is handed over: if building the form throws, a later call may try
        // again.
        is_upload_last_log.Value = true;
        ClientLog.Info("The last run's log is uploaded.");
    }

    /// <summary>
    /// Only null moves on to the next name; an empty setting is used as it is.
    /// </summary>
    static string NameOr(Setting<string?> given) => given.Value ?? ClientConfig.ClientLabel.Value ?? Application.ProductName;

    /// <summary>Keeps a crash report of the engine as a file of its own.</summary>
    public void BackUpDumpFile(DateTime time, string? report)
    {
        if (string.IsNullOrEmpty(report))
            return;
        // Slashes and colons would break the path or the file name, so a time of 07:08:09 ends the
        // name in "_07_08_09.crash".
        var name = $"dump{time:MM/dd/yyyy HH:mm:ss}.crash".Replace('/', '_').Replace(' ', '_').Replace(':', '_');
        var folder = Directory.CreateDirectory(ClientPaths.PersistentPath("dump"));
        // CreateNew throws when the name is taken, so a second report within the same second does
        // not overwrite the first.
        using var file = new FileStream(
            Path.Combine(folder.FullName, name), FileMode.CreateNew, FileAccess.Write, FileShare.ReadWrite);
        file.Write(System.Text.Encoding.UTF8.GetBytes(report));
    }
}
