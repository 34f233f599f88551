/*
 * Binds the C functions of the machine and the shim, so the rest of the host can work on a Lua
 * stack through its state pointer L. Operands and results mostly travel over that stack: positive
 * indexes count from the bottom of the current call, negative ones from the top. Imports marked
 * SuppressGCTransition run without leaving managed mode, so a function that may block or reach
 * back into managed code must not get the mark. LuaMachine resolves both library names and loads
 * the two together when an import first needs either.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Lua;

/// <summary>
/// The machine's C interface, as far as it raises no error. Calls that never allocate skip the transition that lets
/// the collector run meanwhile.
/// </summary>
static unsafe partial class LuaApi
{
    /// <summary>
    /// Pseudo-indexes of the Lua 5.1 interface: they name the registry and the globals without a
    /// stack slot, so they stay valid however much is pushed.
    /// </summary>
    internal const int Registry = -10000;
    internal const int Globals = -10002;
    /// <summary>
    /// As a result count it keeps all that the function returns; the caller then derives the number
    /// from the stack height, as LuaCall.ResultCount does.
    /// </summary>
    internal const int Multiple = -1;

    /// <summary>
    /// Upvalues of the running C closure are counted from 1 and lie below the globals: Upvalue(1)
    /// is -10002 - 1 = -10003.
    /// </summary>
    internal static int Upvalue(int index) => Globals - index;

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern int lua_gettop(nint L);

    /// <summary>
    /// A negative top pops, because it is counted from the current one: -2 drops one value, -3
    /// drops two. A top above the current one fills the gap with nil.
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_settop(nint L, int top);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_pushvalue(nint L, int index);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_remove(nint L, int index);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_insert(nint L, int index);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern LuaType lua_type(nint L, int index);

    /// <summary>
    /// Also 1 for a string that converts to a number, so lua_type is the stricter test.
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern int lua_isnumber(nint L, int index);

    /// <summary>
    /// Answers 0 for whatever neither is a number nor converts to one; LuaReferenceTable.Add reads
    /// that 0 as "no entry".
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern double lua_tonumber(nint L, int index);

    /// <summary>
    /// Nil and false give 0, as does an index without a value; the number 0 and an empty string
    /// count as true.
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern int lua_toboolean(nint L, int index);

    /// <summary>
    /// Turns a number into a string in its own slot, which allocates, and confuses lua_next if that
    /// slot holds its key. The bytes belong to the machine and last only while the string stays
    /// reachable.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern byte* lua_tolstring(nint L, int index, nuint* length);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern nuint lua_objlen(nint L, int index);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern nint lua_touserdata(nint L, int index);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern int lua_rawequal(nint L, int first, int second);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_pushnil(nint L);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_pushnumber(nint L, double value);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_pushboolean(nint L, int value);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_pushlightuserdata(nint L, nint value);

    [DllImport(LuaMachine.Machine)]
    internal static extern void lua_pushlstring(nint L, byte* text, nuint length);

    [DllImport(LuaMachine.Machine)]
    internal static extern void lua_pushcclosure(nint L, nint function, int upvalues);

    [DllImport(LuaMachine.Machine)]
    internal static extern void lua_createtable(nint L, int elements, int fields);

    /// <summary>
    /// Replaces the key on top by its value, or nil, without metamethods. The index is resolved
    /// with the key still there, so a table right below it is -2.
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_rawget(nint L, int table);

    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern void lua_rawgeti(nint L, int table, int index);

    /// <summary>
    /// Pops value and key. Both still count when the index is resolved, so a table right below them
    /// is -3.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern void lua_rawset(nint L, int table);

    [DllImport(LuaMachine.Machine)]
    internal static extern void lua_rawseti(nint L, int table, int index);

    /// <summary>
    /// Pushes nothing when it answers 0, so pop only after another answer.
    /// </summary>
    [DllImport(LuaMachine.Machine), SuppressGCTransition]
    internal static extern int lua_getmetatable(nint L, int index);

    [DllImport(LuaMachine.Machine)]
    internal static extern int lua_setmetatable(nint L, int index);

    [DllImport(LuaMachine.Machine)]
    internal static extern int lua_setfenv(nint L, int index);

    /// <summary>
    /// Pops a key and pushes the next key and its value; at the end it answers 0 and pushes
    /// nothing. A nil key starts the walk.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern int lua_next(nint L, int table);

    [DllImport(LuaMachine.Machine)]
    internal static extern int lua_gc(nint L, int what, int data);

    /// <summary>
    /// Pops the value and answers the number it is stored under in the table.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern int luaL_ref(nint L, int table);

    /// <summary>
    /// Frees the number, which a later luaL_ref may hand out again for another value.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern void luaL_unref(nint L, int table, int reference);

    /// <summary>
    /// Pushes one value either way: the compiled chunk when it answers 0, otherwise the error
    /// message.
    /// </summary>
    [DllImport(LuaMachine.Machine)]
    internal static extern int luaL_loadbufferx(nint L, byte* chunk, nuint size, byte* name, byte* mode);

    [DllImport(LuaMachine.Machine)]
    internal static extern void luaL_openlibs(nint L);

    [DllImport(LuaMachine.Machine)]
    internal static extern void luaL_traceback(nint L, nint traced, byte* message, int level);

    [DllImport(LuaMachine.Machine)]
    internal static extern void luaL_where(nint L, int level);

    [DllImport(LuaMachine.Shim)]
    internal static extern LuaHost* host_open(nint* state, int id, nuint limit, delegate* unmanaged<nint, nint, int> dispatch, nint relieve);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_close(LuaHost* host, nint L);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern LuaHost* host_of(nint L);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_push_tools(nint L);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_push_entry(nint L, nint code, double value, int withValue);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_register(nint L, int table, byte* name, nuint length, nint code);

    [DllImport(LuaMachine.Shim)]
    internal static extern int host_reserve(nint L, int count);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern int host_begin_call(LuaHost* host, nint L, int function);

    [DllImport(LuaMachine.Shim)]
    internal static extern int host_tidy(LuaHost* host);

    /// <summary>
    /// Needs the full transition: the script it runs can enter managed code again through
    /// LuaDispatcher.
    /// </summary>
    [DllImport(LuaMachine.Shim)]
    internal static extern int host_pcall(LuaHost* host, nint L, int arguments, int results, int handler);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern LuaBox* host_box(nint L, int index);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern int host_push_known(LuaHost* host, nint L, int slot);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_push_new(LuaHost* host, nint L, int slot, int meta);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_push_integer(nint L, int kind, long value, int meta);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern LuaValueKind host_value_kind(nint L, int index);

    [DllImport(LuaMachine.Shim)]
    internal static extern void host_push_value(LuaHost* host, nint L, LuaValueKind kind, float* fields);

    [DllImport(LuaMachine.Shim), SuppressGCTransition]
    internal static extern int host_read_value(LuaHost* host, nint L, int index, LuaValueKind kind, float* fields);
}
