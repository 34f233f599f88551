using System.Collections.Concurrent;
using System.Text;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Receives the messages of the host activity and the news of the window, and hands them to the scripts and to those
/// they are meant for.
/// </summary>
public sealed partial class PlatformMsgHandler : ScriptComponent
{
    /// <summary>The object that the host sends its messages to.</summary>
    public const string ObjectName = "GameMain";

    static readonly ClientValue<ConcurrentQueue<(string Method, string? Text)>> messages =
        new(static () => new ConcurrentQueue<(string, string?)>());

    static readonly ClientValue<LuaFunctionRef?> onHttpResponse = new(default(LuaFunctionRef?));

    bool isPause;
    bool isFocus;

    /// <inheritdoc cref="AndroidBridge.MayKnowPlayer"/>
    public static bool privacyConfirm
    {
        get => AndroidBridge.MayKnowPlayer;
        set => AndroidBridge.MayKnowPlayer = value;
    }

    /// <summary>None before <see cref="Init"/>, or when there is no object of its name.</summary>
    public static PlatformMsgHandler? Current
    {
        get
        {
            if (ClientParts.Find<PlatformMsgHandler>() == null)
                ClientParts.Set(SceneObject.Find(ObjectName).OrNull()?.FindComponent<PlatformMsgHandler>());
            return ClientParts.Find<PlatformMsgHandler>();
        }
    }

    public static void Init()
    {
        var target = SceneObject.Find(ObjectName);
        if (target != null && target.FindComponent<PlatformMsgHandler>() == null)
            target.AddComponent<PlatformMsgHandler>();
        ReadCrashSwitches();
    }

    /// <summary>From the host, with one of the names in <see cref="Receive"/>; heard in the next frame. Any thread.</summary>
    public static void Send(string method, string? text) => messages.Value.Enqueue((method, text));

    public static void SetHttpCallBack(LuaFunctionRef? function) => onHttpResponse.Value = function;

    protected override void OnEnabled() => isPause = isFocus = false;

    /// <summary>What the host answers to these messages comes in the next frame: scripts may ask again and again.</summary>
    protected override void OnFrame()
    {
        var waiting = messages.Value;
        for (var left = waiting.Count; left > 0 && waiting.TryDequeue(out var message); left--)
            Receive(message.Method, message.Text);
    }

    protected override void OnFocus(bool hasFocus) => isFocus = hasFocus;

    protected override void OnPause(bool isPaused)
    {
        isPause = isPaused;
        ClientLog.Info("Paused: {0}, in focus: {1}", isPause, isFocus);
        ScriptHost.Current?.CallFunction("OnBackstageFlag", isPaused);
        if (isPaused)
            PlatformSdkBridge.Current.CallPauseCallback();
        else
            PlatformSdkBridge.Current.CallResumeCallback();
    }

    void Receive(string method, string? text)
    {
        switch (method)
        {
            case "LoginResult":
                PlatformSdkBridge.Current.OnLoginResult(text);
                break;
            case "PrivacyConfirm":
                ClientLog.Info("PlatformMsgHandler PrivacyConfirm {0}", text);
                privacyConfirm = text == "true";
                WebLog();
                break;
            case "ImagePicker_OnPickFinish":
                ClientLog.Info("The picture that was picked: {0}", text);
                ImagePickerBridge.Current.OnPickFinish(text);
                break;
            case "SoundRecorderHelper_OnRecordFinish":
                VoiceRecorder.Current.OnRecordFinish(text);
                break;
            case "SoundRecorderHelper_VolumeChanged":
                VoiceRecorder.Current.OnVolumeChanged(text);
                break;
            case "OnStart" or "OnPause" or "OnStop" or "OnRestart" or "OnResume":
                ClientLog.Info("The host says {0}", method);
                break;
            case "QuitGame":
                ClientLog.Info("QuitGame begin");
                Application.Quit();
                break;
            case "ClearVersionFile":
                Application.Quit();
                break;
            case "HttpGetResponse":
                HandHttpResponse(text);
                break;
            case "CallScriptFunc":
                PlatformSdkBridge.Current.ForwardScriptMessage(text);
                break;
            case "TeaDecodeText":
                DecodeText(text ?? "");
                break;
            case "DeleteDir":
                if (!ClientFolder.TryEmpty(text))
                    ClientLog.Warning("{0} is not emptied, or no folder of the client's.", text);
                break;
            case "StartPostUpload":
                StartPostUpload(text);
                break;
            default:
                ClientLog.Warning("The host sends {0}, which the client does not know.", method);
                break;
        }
    }

    // Only the length is logged: the log is uploaded, and responses may hold secrets.
    static void HandHttpResponse(string? response)
    {
        ClientLog.Info("HttpGetResponse callback response = {0}", $"{response?.Length ?? 0} characters");
        var hasFailed = response is null or "" or "error";
        var text = hasFailed ? "" : response!;
        if (LuaReference.IsSet(onHttpResponse.Value))
            onHttpResponse.Value!.Call(hasFailed ? -1 : 1, text, text.Length, true);
    }

    /// <summary>Answers the host with the plain text of a masked file of the package.</summary>
    static void DecodeText(string fileName)
    {
        if (AndroidBridge.ReadPackageFile(fileName) is not { } bytes)
        {
            ClientLog.Warning("The package has no {0} to decode.", fileName);
            return;
        }

        BlockScrambler.MaskInPlace(bytes, FixedKeys.PackageText);
        PlatformSdkBridge.Current.CallJava("TeaDecodeText", Encoding.UTF8.GetString(bytes), "");
    }
}
