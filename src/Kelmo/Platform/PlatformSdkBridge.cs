using System.Globalization;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The scripts' door to the platform: log-in, reports, free-form requests, and the restart of the client in place.
/// Calls reach the host's method of the same name.
/// </summary>
public class PlatformSdkBridge : Singleton<PlatformSdkBridge>
{
    LuaFunctionRef? onLogin;
    LuaFunctionRef? onPause;
    LuaFunctionRef? onResume;

    public static void EmptyStatic()
    {
    }

    public void Init()
    {
    }

    public void SetPauseCallback(LuaFunctionRef? function) => onPause = function;

    public void SetResumeCallback(LuaFunctionRef? function) => onResume = function;

    /// <summary>The function hears of this log-in and of every later result.</summary>
    public void Login(LuaFunctionRef? function)
    {
        onLogin = function;
        Call();
    }

    public void LoginWithMode(int mode, LuaFunctionRef? function)
    {
        ClientLog.Info("Log-in with mode {0}", mode);
        onLogin = function;
        HostActivity.Current.Call(nameof(LoginWithMode), mode);
    }

    public void SendSdkRecordA(
        string? text1, int number1, int number2, int number3, int number4, int number5, string? text2, string? text3,
        string? text4, string? text5, float value, string? text6, string? text7, string? text8, string? text9,
        string? text10) =>
        HostActivity.Current.Call(
            nameof(SendSdkRecordA), text1, number1, number2, number3, number4, number5, text2, text3, text4, text5,
            value, text6, text7, text8, text9, text10);

    public void SendSdkRecordB(
        int number1, int number2, int number3, string? text1, string? text2, string? text3, string? text4, int number4,
        string? text5) =>
        HostActivity.Current.Call(
            nameof(SendSdkRecordB), number1, number2, number3, text1, text2, text3, text4, number4, text5);

    public void SendSdkIntText(int number, string? text) =>
        HostActivity.Current.Call(nameof(SendSdkIntText), number, text);

    public void CallSdkAction() => Call();

    public void SendSdkText(string? text) => HostActivity.Current.Call(nameof(SendSdkText), text);

    public void Shutdown()
    {
    }

    public bool GetPlatformTag() => true;

    public void SetLoadingShown(bool isShown)
    {
        if (isShown)
            AndroidBridge.NotifyLoadingShown(UILoadPanel.ShownText);
        else
            AndroidBridge.NotifyLoadingHidden();
    }

    public void OnLoginResult(string? result)
    {
        if (LuaReference.IsSet(onLogin))
            onLogin!.Call(result);
    }

    /// <summary>The last one that the machine lists; empty when it has none.</summary>
    public string GetLocalIPv4()
    {
        var found = "";
        foreach (var network in NetworkInterface.GetAllNetworkInterfaces())
        {
            foreach (var address in network.GetIPProperties().UnicastAddresses)
            {
                if (address.Address.AddressFamily == AddressFamily.InterNetwork)
                    found = address.Address.ToString();
            }
        }

        return found;
    }

    public string CallJava(string? request, string? text, string? detail) =>
        Convert.ToString(
            HostActivity.Current.Call(nameof(CallJava), request, text, detail), CultureInfo.InvariantCulture) ?? "";

    /// <summary>Calls nobody.</summary>
    public string EmptyQuery(string? request, string? text, LuaFunctionRef? function) => "";

    /// <summary>
    /// Updates the client again without leaving it; the scripts are then loaded anew and told that they reconnect.
    /// </summary>
    public void Restart() => Client.Current.Restart();

    internal void ForwardScriptMessage(string? text) => ScriptHost.Current?.CallFunction("Game.OnHostMessage", text);

    internal void CallPauseCallback() => Run(onPause);

    internal void CallResumeCallback() => Run(onResume);

    /// <summary>Once a frame.</summary>
    internal void Tick()
    {
    }

    internal void OnGameStarted()
    {
    }

    static void Run(LuaFunctionRef? function)
    {
        if (LuaReference.IsSet(function))
            function!.Call();
    }

    static void Call([CallerMemberName] string method = "") => HostActivity.Current.Call(method);
}
