using System.Text.Json.Nodes;
using Kelmo.Engine;

namespace Kelmo.Desktop;

/// <summary>
/// Answers the client in place of a phone. What each method answers stands in answers.json; those that do something
/// are here. A folder makes the host visible from outside: answers.json in it overrides answers, calls.log lists all
/// calls, and each line sent to the socket "control" is a message to the client: a method, a blank, its text.
/// </summary>
internal sealed class DesktopActivity : HostActivity, IDisposable
{
    const string Answers = "answers.json";

    readonly Dictionary<string, string?> answers = [];
    readonly CallLog? log;
    readonly ControlSocket? control;

    public DesktopActivity(string? folder)
    {
        using (var usual = typeof(DesktopActivity).Assembly.GetManifestResourceStream(Answers)!)
            Take(JsonNode.Parse(usual)!);
        if (folder == null)
            return;
        Directory.CreateDirectory(folder);
        var own = Path.Combine(folder, Answers);
        if (File.Exists(own))
            Take(JsonNode.Parse(File.ReadAllText(own))!);
        log = new CallLog(Path.Combine(folder, "calls.log"));
        control = new ControlSocket(Path.Combine(folder, "control"), Send);
    }

    /// <summary>The client asks to be started again once it has ended.</summary>
    public bool WantsRestart { get; private set; }

    public override object? Call(string method, params ReadOnlySpan<object?> arguments)
    {
        log?.Write(method, arguments);
        if (method is "PickImage1" or "PickImage2")
            return PickPicture(method);
        if (answers.GetValueOrDefault(method) is { } answer)
            return answer;
        switch (method)
        {
            case "GetFreeStorageBytes":
                return new DriveInfo(Existing(Application.PersistentPath)).AvailableFreeSpace;
            case "GetDeviceInfoInt":
                return SystemInfo.ProcessorFrequency;
            case "GetDeviceSizeKB":
                return SystemInfo.SystemMemorySize * 1024;
            case "GetNativeMegabytes1":
                return Environment.WorkingSet;
            case "GetNativeMegabytes2" or "GetNativeMegabytes3":
                return (long)SystemInfo.SystemMemorySize << 20;
            case "GetClientUid":
                return SystemInfo.DeviceId;
            case "Login" or "LoginWithMode":
                Send("LoginResult", SystemInfo.DeviceId);
                return null;
            case "DeleteDirectory":
                return ClientFolder.TryEmpty((string?)arguments[0]) ? 0 : -1;
            case "ProcessImageFile":
                return PlayerPictures.SaveFitting(
                    (string)arguments[0]!, (string)arguments[1]!, (int)arguments[2]!, (int)arguments[3]!);
            case "RestartApplication":
                WantsRestart = true;
                Application.Quit();
                return null;
            case "ShowAppUpdateDialog":
                Console.WriteLine($"{arguments[0]} {arguments[1]} {arguments[4]}".Trim());
                return null;
            default:
                return answers.ContainsKey(method) ? null : base.Call(method, arguments);
        }
    }

    public override void Show(LogKind kind, string? line) => EngineLog.Print(line ?? "", kind);

    public void Dispose()
    {
        control?.Dispose();
        log?.Dispose();
    }

    /// <summary>The answer names the file for runs without a display.</summary>
    object? PickPicture(string method)
    {
        if (answers.GetValueOrDefault(method) is { } file)
            SendPicture(file);
        else
            FileDialog.ChoosePicture(SendPicture);
        return null;

        void SendPicture(string? path) => Send("ImagePicker_OnPickFinish", PlayerPictures.TakeIn(path));
    }

    void Take(JsonNode table)
    {
        foreach (var (method, answer) in table.AsObject())
            answers[method] = answer?.ToString();
    }

    /// <summary>The folder itself may not exist yet.</summary>
    static string Existing(string folder) =>
        Directory.Exists(folder) ? folder : Existing(Path.GetDirectoryName(Path.GetFullPath(folder))!);
}
