/*
 * Gives network tests a Lua host whose scripts drive the process-wide client. The constructor
 * registers the bindings, makes a fresh client, starts it from Lua and binds the Game handlers,
 * which write to Log through Test.Note. Tests then run scripts and call WaitFor, which updates the
 * client until enough lines have come.
 */
using Kelmo.Lua;

namespace Kelmo.Tests.Net;

/// <summary>A script host with a started client connection; what its scripts give to Note stands in the log.</summary>
sealed class NetworkScripts : IDisposable
{
    readonly ScriptHost host = new();

    public NetworkScripts()
    {
        LuaBindingRegistrar.RegisterAll(host.State);
        LuaDelegateFactory.Init();
        host.RegisterLibrary("Test", ("Note", L =>
        {
            var values = Enumerable.Range(1, LuaStackOps.Count(L)).Select(i => ScriptHost.ValueToString(L, i));
            Log.Add(string.Join(" ", values));
            return 0;
        }));
        // Must precede the script, whose NetClient.Instance() would otherwise return the client an
        // earlier test has used.
        NetClient.DestroyInstance();
        Run("""
            Game = {}
            function Game.OnConnect(ok, manager, id) Test.Note('connect', ok, id) end
            function Game.OnDisconnect(id) Test.Note('disconnect', id) end
            function Game.OnMessage(message, id) Test.Note('message', message, id) end
            client = NetClient.Instance()
            client:Init()
            client:Start()
            """);
        NetCallbacks.BindLuaReceiver();
    }

    public List<string> Log { get; } = [];

    public void Run(string script) => host.RunScript(script);

    public T? Get<T>(string expression) => host.RunScript<T>("return " + expression);

    /// <summary>Updates the client until the log has as many lines.</summary>
    public void WaitFor(int lines) => Assert.True(Patience.Until(
        () =>
        {
            Run("client:Update()");
            return Log.Count >= lines;
        }));

    public void Dispose()
    {
        // Codec and client outlive this host, so their settings are put back while the Lua state
        // can still run scripts.
        Run("MessageCodec.DisableEncryption() client:SetPaused(0) client:SetFrameDealCount(0) client:Stop()");
        host.State.Dispose();
    }
}
