/*
 * NetClient.Init installs these methods as the connection manager's handlers, and its Update has
 * the manager deliver the pending events. A received message goes through the current codec and
 * then to the bound script function, which gets only two numbers and reads the fields from the
 * codec. Connects and disconnects call script functions by name, while accepts are just logged.
 */
using System.Net;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Hands the events of all connections on to the scripts. An error in a script ends only that event.</summary>
internal static class NetCallbacks
{
    static readonly ClientValue<LuaFunctionRef?> receiver = new(default(LuaFunctionRef?));

    /// <summary>To be called again when scripts are reloaded: they bring a new function.</summary>
    public static void BindLuaReceiver() => receiver.Value = ScriptHost.Current?.GetFunction("Game.OnMessage");

    public static void OnAccept(uint connection) => ClientLog.Info("Network: connection {0} accepted", connection);

    public static void OnConnect(bool success, int manager, uint connection, uint address, ushort port)
    {
        // The lowest byte is the first octet: 0x0100007F is logged as 127.0.0.1.
        ClientLog.Info(
            "Network: connected {0}, manager {1}, connection {2}, {3}:{4}",
            success, manager, connection, new IPAddress(address), port);
        CallScript("Game.OnConnect", success, manager, connection);
    }

    public static void OnDisconnect(uint connection)
    {
        ClientLog.Info("Network: connection {0} closed", connection);
        CallScript("Game.OnDisconnect", connection);
    }

    public static void OnReceive(uint connection, Span<byte> message)
    {
        // Receive has to run before the script, since it sets the buffer, id and read position;
        // without a bound function the message still replaces the last one.
        if (!MessageCodec.Current.Receive(message) || !LuaReference.IsSet(receiver.Value))
            return;
        try
        {
            using var call = new LuaCall(receiver.Value!);
            LuaStackOps.PushNumber(call.L, MessageCodec.Current.mMsgId);
            // The same cast as in NetClient.ToResult, so the number equals the one a connect call
            // returned.
            LuaStackOps.PushNumber(call.L, (int)connection);
            call.Run();
        }
        catch (LuaScriptError error)
        {
            RepeatedErrors.Current.Add($"Game.OnMessage with message {MessageCodec.Current.mMsgId}", error);
        }
    }

    static void CallScript(string function, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            ScriptHost.Current?.CallFunction(function, arguments);
        }
        catch (LuaScriptError error)
        {
            RepeatedErrors.Current.Add(function, error);
        }
    }
}
