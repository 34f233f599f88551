/*
 * Helps hand-written entries to check and convert the arguments in the slots of a Lua stack. The
 * argument count and CheckArray log a refusal and answer false or null, so the entry has to test
 * the result. The conversions to text and to object ranges throw the WrongType error instead, and
 * the type tests answer false without a log line.
 */
using System.Globalization;
using System.Runtime.CompilerServices;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Value operations for entries written by hand: what they refuse is logged, and the script goes on.</summary>
public sealed partial class ScriptHost
{
    /// <summary>
    /// The count must match exactly, so surplus arguments are refused too. The compiler fills in
    /// the caller's name for the log line.
    /// </summary>
    public static bool ExpectArgCount(nint L, int count, [CallerMemberName] string entry = "")
    {
        if (LuaStackOps.Count(L) == count)
            return true;
        ScriptLog.Log(ErrorLevel, $"{entry}: {count} arguments expected, got {LuaStackOps.Count(L)}");
        return false;
    }

    /// <summary>Any value as text: the host's own text for objects, the scripts' tostring for what only Lua knows.</summary>
    public static string? ValueToString(nint L, int slot)
    {
        switch (LuaStackOps.TypeAt(L, slot))
        {
            case LuaType.Nil or LuaType.None:
                return null;
            case LuaType.Boolean:
                // This is .NET's spelling, "True" or "False", and not Lua's lower case.
                return LuaStackOps.ToBoolean(L, slot).ToString();
            case LuaType.Number:
                return LuaStackOps.ToNumber(L, slot).ToString(CultureInfo.InvariantCulture);
            case LuaType.String:
                return LuaStackOps.ToText(L, slot);
            case LuaType.Userdata:
                // Throws when the userdata yields no object, or when the object's own text is
                // null.
                return LuaStackOps.ToAnyValue(L, slot)?.ToString() ?? throw LuaStackOps.WrongType(L, slot, "host object");
            default:
                using (var convert = LuaVmState.Of(L).GetFunction("tostring")!)
                using (var call = new LuaCall(convert))
                {
                    LuaStackOps.PushCopyOf(call.L, slot);
                    call.Run(1);
                    return LuaStackOps.ToText(call.L, call.First);
                }
        }
    }

    /// <summary>
    /// Converts more than it checks: a number 5 becomes "5", and only a value without a text, such
    /// as nil, throws.
    /// </summary>
    public static string[] CheckStringRange(nint L, int first, int count)
    {
        var texts = new string[count];
        for (var i = 0; i < count; i++)
            texts[i] = ValueToString(L, first + i) ?? throw LuaStackOps.WrongType(L, first + i, "string");
        return texts;
    }

    /// <summary>An array of a table's elements, or null after a log line when one has another type.</summary>
    public static T[]? CheckArray<T>(nint L, int slot, [CallerMemberName] string entry = "")
    {
        try
        {
            // Only script errors become a log line and null; other exceptions pass through to the
            // caller.
            return LuaStackOps.CheckArray<T>(L, slot);
        }
        catch (LuaScriptError error)
        {
            ScriptLog.Log(ErrorLevel, $"{entry}: {error.Text}");
            return null;
        }
    }

    /// <summary>Host objects of exactly this type.</summary>
    public static T[] CheckObjectRange<T>(nint L, int first, int count) where T : class
    {
        var objects = new T[count];
        // An object of a derived class is refused as well, since its runtime type differs from T.
        for (var i = 0; i < count; i++)
            objects[i] = LuaStackOps.ToObject(L, first + i) is T target && target.GetType() == typeof(T)
                ? target
                : throw LuaStackOps.WrongType(L, first + i, typeof(T).Name);
        return objects;
    }

    /// <summary>
    /// Type i is held against slot first + i, so three types from slot 2 test slots 2, 3 and 4.
    /// Arguments behind them are not looked at, and an empty list matches.
    /// </summary>
    public static bool CheckTypes(nint L, int first, params ReadOnlySpan<Type> types)
    {
        for (var i = 0; i < types.Length; i++)
        {
            if (!MatchArgType(L, types[i], first + i))
                return false;
        }

        return true;
    }

    /// <summary>
    /// Enumerable.Range throws on a negative count, so it is raised to 0; a count of 0 or less
    /// therefore matches.
    /// </summary>
    public static bool CheckTypesRepeated(nint L, Type type, int first, int count) =>
        type == typeof(object) || Enumerable.Range(first, Math.Max(count, 0)).All(slot => MatchArgType(L, type, slot));

    /// <summary>Looser than the tests of generated entries: a number matches every primitive type, nil none.</summary>
    public static bool MatchArgType(nint L, Type type, int slot)
    {
        // Accepts nil and an empty slot too, which fail for the other types.
        if (type == typeof(object))
            return true;
        // IsPrimitive holds for bool and char but not for enums or decimal. A table that reads as
        // a value is tested by that value alone; another one matches any array type, without a
        // look at its elements.
        return LuaStackOps.TypeAt(L, slot) switch
        {
            LuaType.Boolean => type == typeof(bool),
            LuaType.Number => type.IsPrimitive,
            LuaType.String => type == typeof(string),
            LuaType.Function => type == typeof(LuaFunctionRef),
            LuaType.Userdata => type.IsInstanceOfType(LuaStackOps.ToObject(L, slot)),
            LuaType.Table when LuaStackOps.ToValueTable(L, slot) is { } value => type.IsInstanceOfType(value),
            LuaType.Table => type.IsArray || type == typeof(LuaTableRef),
            _ => false,
        };
    }
}
