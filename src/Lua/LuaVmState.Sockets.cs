using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    const string SocketLibrary = "liblua5.1-socket.so.2";
    const string SocketModule = "socket.core";

    static readonly string[] SocketClasses =
        ["tcp{master}", "tcp{client}", "tcp{server}", "udp{connected}", "udp{unconnected}"];

    /// <summary>Makes the core of the socket library available to require.</summary>
    public void OpenSocketLibrary()
    {
        var open = LuaMachine.Symbol(LuaMachine.OpenLibrary(SocketLibrary), "luaopen_socket_core");
        var top = BeginRuntimeCall("openModule");
        LuaStackOps.PushString(Handle, SocketModule);
        lua_pushcclosure(Handle, open, 0);
        Call(Handle, top, 0);
        foreach (var name in SocketClasses)
        {
            LuaStackOps.PushString(Handle, name);
            lua_rawget(Handle, Registry);
            if (lua_type(Handle, -1) == LuaType.Table)
            {
                LuaStackOps.PushString(Handle, "__metatable");
                lua_pushboolean(Handle, 0);
                lua_rawset(Handle, -3);
            }
        }

        lua_settop(Handle, top);
    }
}
