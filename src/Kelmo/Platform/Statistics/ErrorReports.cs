using System.Globalization;
using System.Net;
using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Errors on their way from any thread to the error window and to the report server. Nothing here logs an error: it would
/// come back.
/// </summary>
sealed class ErrorReports
{
    const int MostShown = 6, MostWaiting = 50;
    const int LongestKeyText = 200;
    const int MostTries = 3;

    readonly Lock gate = new();
    readonly Queue<string> shown = [];
    readonly Queue<Report> waiting = [];
    readonly HashSet<string> keys = [];
    bool isSending;

    public static ErrorReports Current => ClientParts.Of<ErrorReports>();

    /// <summary>The number of the message that the client reads just now, 0 for none. Set by the network.</summary>
    public Func<int>? MessageNumber { get; set; }

    /// <summary>The oldest error that nobody has dismissed yet.</summary>
    public string? Shown
    {
        get
        {
            lock (gate)
                return shown.TryPeek(out var oldest) ? oldest : null;
        }
    }

    /// <summary>From now on every error line of the log is reported.</summary>
    public static void Begin() =>
        ClientLog.ErrorReporter = static (tag, message) => Current.Add(tag, message, upload: true);

    public static string Hash(string message) => Digests.OfBytes(Encoding.UTF8.GetBytes(message));

    /// <summary>Any thread.</summary>
    public void Add(string? tag, string? message, bool upload)
    {
        if (StatHelper.mErrorPrint)
            lock (gate)
                if (shown.Count < MostShown)
                    shown.Enqueue(message ?? "");
        if (upload && StatHelper.m_upload_lua_error)
            Upload(tag, message ?? "");
    }

    public void Dismiss()
    {
        lock (gate)
            shown.TryDequeue(out _);
    }

    /// <summary>Any thread. Long errors that begin alike count as one.</summary>
    public void Upload(string? tag, string message)
    {
        var key = Hash(message.Length > LongestKeyText ? message[..(LongestKeyText - 1)] : message);
        var report = new Report(tag, key, message, DateTime.Now, MessageNumber?.Invoke() ?? 0);
        lock (gate)
            if (waiting.Count < MostWaiting && keys.Add(key))
                waiting.Enqueue(report);
    }

    /// <summary>Once a frame. One report at a time, beside the game's own requests: a slow server must not hold them up.</summary>
    public void SendNext()
    {
        Report report;
        lock (gate)
            if (isSending || !waiting.TryDequeue(out report))
                return;
        ClientLog.Info("An error of {0} is reported.", report.Tag);
        if (report.MessageNumber != 0)
            ClientLog.Info("It came with message {0}.", report.MessageNumber);
        if (ServerAnswer.Current.ErrorUploadUrl is not { Length: > 0 } url)
        {
            ClientLog.Info("There is no server for errors.");
            return;
        }

        isSending = true;
        Send(url, FormOf(report), MostTries);
    }

    void Send(string url, WebForm form, int tries) => HttpWorkerPool.Current.Start(url, form, result =>
    {
        if (result.Error != null && tries > 1)
            Send(url, form, tries - 1);
        else
            End(result);
    });

    void End(HttpResultItem result)
    {
        isSending = false;
        ClientLog.Info("The server for errors answers {0}.", (HttpStatusCode)result.StatusCode);
        if (result.StatusCode == (int)HttpStatusCode.OK)
            ClientLog.Info("The error is reported.");
        else
            ClientLog.Info("The error could not be reported: {0}", result.Error);
    }

    static WebForm FormOf(in Report report)
    {
        var info = PlatformInfo.Current;
        var form = new WebForm();
        form.AddField("device", info.GetDeviceModel());
        form.AddField("version", $"{ClientConfig.BuildCode}_{info.GetAppVersion()}_{info.GetResourceVersion()}");
        form.AddField("tag", report.Tag);
        form.AddField("key", report.Key);
        form.AddField("message", report.Message);
        form.AddField("time", report.Time.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture));
        form.AddField("kind", "client");
        form.AddField(nameof(ClientConfig.ClientLabel), ClientConfig.ClientLabel.Value);
        return form;
    }

    readonly record struct Report(string? Tag, string Key, string Message, DateTime Time, int MessageNumber);
}
