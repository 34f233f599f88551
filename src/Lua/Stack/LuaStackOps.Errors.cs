using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public static unsafe partial class LuaStackOps
{
    const string SlotText = "argument ";

    public static LuaScriptError WrongType(nint L, int index, string expected) =>
        new($"{SlotText}{Absolute(L, index)}: {expected} expected, got {NameOfType(L, index)}");

    /// <summary>
    /// No form of a function takes what it was given: <paramref name="counts"/> says how many it takes when it got others.
    /// </summary>
    public static LuaScriptError NoMatch(nint L, string function, string? counts, bool hasObject)
    {
        var reason = counts is null ? $"no form takes these {lua_gettop(L)} arguments"
            : $"takes {counts} argument{(counts == "1" ? "" : "s")}{(hasObject ? ", the object in front of the colon included" : "")}";
        return new($"{function}: {reason}\n{Traceback(L)}");
    }

    /// <summary>What a getter or setter ends in when its object is none, destroyed, or of another class.</summary>
    public static Exception BadSelf<T>(nint L) => ToObject(L, 1) is { } target and not T
        ? new InvalidCastException($"{LuaTypeNames.Of(typeof(T))} expected, got {LuaTypeNames.Of(target.GetType())}")
        : MissingSelf<T>();

    public static Exception MissingSelf<T>() => new NullReferenceException($"the {LuaTypeNames.Of(typeof(T))} is missing");

    /// <summary>Runs an entry, and raises the last error of a script inside it that nobody let through.</summary>
    public static int PassErrors(nint L, delegate*<nint, int> entry)
    {
        var state = LuaVmState.Of(L);
        var outer = state.LastError;
        state.LastError = null;
        try
        {
            var results = entry(L);
            return state.LastError is { } error ? throw error : results;
        }
        finally
        {
            state.LastError = outer;
        }
    }

    /// <summary>Events take only what reading them and adding or subtracting a function gives.</summary>
    public static LuaEventObject CheckEvent(nint L, int index, string name) => ToObject(L, index) as LuaEventObject
        ?? throw new LuaScriptError($"{name} is an event: write object.{name} = object.{name} + handler");

    /// <summary>The call chain of the scripts that are running.</summary>
    public static string Traceback(nint L)
    {
        luaL_traceback(L, L, null, 1);
        var text = ToText(L, -1)!;
        lua_settop(L, -2);
        return text;
    }

    /// <summary>What a value inside a table did wrong; the slot it was read from says nothing to scripts.</summary>
    static string ReasonOf(LuaScriptError error) =>
        error.Text.StartsWith(SlotText, StringComparison.Ordinal) ? error.Text[(error.Text.IndexOf(':') + 2)..] : error.Text;

    static LuaScriptError WrongCount(nint L, int expected) =>
        new($"{expected} arguments expected, got {lua_gettop(L)}");

    static string NameOfType(nint L, int index)
    {
        if (ToObject(L, index) is { } target)
            return LuaTypeNames.Of(target.GetType());
        var type = lua_type(L, index);
        return type == LuaType.None ? "no value" : type.ToString().ToLowerInvariant();
    }

    static int Absolute(nint L, int index) => index < 0 ? lua_gettop(L) + index + 1 : index;
}
