using System.Net.NetworkInformation;
using System.Net.Sockets;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The scripts' door to the platform: log-in, reports, free-form requests, and the restart of the client in place.
/// </summary>
public partial class PlatformSdkBridge : Singleton<PlatformSdkBridge>
{
    LuaFunctionRef? onLogin;
    LuaFunctionRef? onPause;
    LuaFunctionRef? onResume;

    public void Init()
    {
    }

    public void SetPauseCallback(LuaFunctionRef? function) => onPause = function;

    public void SetResumeCallback(LuaFunctionRef? function) => onResume = function;

    /// <summary>The function hears of this log-in and of every later result.</summary>
    public void Login(LuaFunctionRef? function)
    {
        onLogin = function;
        IHost.Current.Login();
    }

    public void LoginWithMode(int mode, LuaFunctionRef? function)
    {
        ClientLog.Info("Log-in with mode {0}", mode);
        onLogin = function;
        IHost.Current.LoginWithMode(mode);
    }

    public void Shutdown()
    {
    }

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
        IHost.Current.Ask(nameof(CallJava), "", request, text, detail);

    /// <summary>
    /// Calls nobody. For scripts it is the other form of <see cref="CallJava"/>, and stands behind it because the first form
    /// that fits takes a call: one with nil for the host.
    /// </summary>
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
}
