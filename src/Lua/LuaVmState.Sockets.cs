/*
 * Loads the native socket library and hands its core to sockets.lua, together with runtime
 * functions and the metatables of the socket classes. The library is opened first, since
 * PushSocketClass then looks up those metatables in the registry by name.
 */
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    const string SocketLibrary = "liblua5.1-socket.so.2";
    /// <summary>
    /// LoadModule answers nothing for this name, so ReadScript is never asked for it.
    /// </summary>
    const string SocketModule = "socket.core";

    /// <summary>
    /// Their order is the order of the last five arguments of sockets.lua.
    /// </summary>
    static readonly string[] SocketClasses =
        ["tcp{master}", "tcp{client}", "tcp{server}", "udp{connected}", "udp{unconnected}"];

    /// <summary>Makes the core of the socket library available to require.</summary>
    public void OpenSocketLibrary()
    {
        var open = LuaMachine.Symbol(LuaMachine.OpenLibrary(SocketLibrary), "luaopen_socket_core");
        var L = Running;
        var top = lua_gettop(L);
        lua_rawgeti(L, Registry, host->Handler);
        lua_pushcclosure(L, open, 0);
        LuaStackOps.PushString(L, SocketModule);
        Call(L, top, 1);
        var core = lua_gettop(L);
        lua_rawgeti(L, Registry, host->Handler);
        Load(L, Embedded("sockets.lua"), "sockets.lua");
        lua_pushvalue(L, core);
        PushRuntime(L, "metatableOf");
        PushRuntime(L, "mayOpen");
        PushRuntime(L, "guardFinaliser");
        foreach (var name in SocketClasses)
            PushSocketClass(L, name);
        // Core serves as the base height, which keeps the library's table below the call; nine
        // arguments are counted above handler and chunk.
        Call(L, core, 0);
        lua_settop(L, top);
    }

    /// <summary>The metatable of some sockets, closed to scripts. Nobody gives a socket the number of a host's file.</summary>
    static void PushSocketClass(nint L, string name)
    {
        LuaStackOps.PushString(L, name);
        lua_rawget(L, Registry);
        LuaStackOps.PushString(L, "__metatable");
        // False rather than nil: with any non-nil value here getmetatable returns that value and
        // setmetatable raises an error.
        lua_pushboolean(L, 0);
        lua_rawset(L, -3);
        LuaStackOps.PushString(L, "__index");
        lua_rawget(L, -2);
        LuaStackOps.PushString(L, "setfd");
        lua_pushnil(L);
        lua_rawset(L, -3);
        // Pops the method table and leaves the metatable as an argument for the caller.
        lua_settop(L, -2);
    }
}
