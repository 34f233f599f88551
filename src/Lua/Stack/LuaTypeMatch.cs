using System.Numerics;
using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>
/// Tells the forms of a function apart by the Lua types of their arguments; never raises. The real type counts: a
/// numeric string is a string here. Nil stands for any reference, never for a value.
/// </summary>
public static class LuaTypeMatch
{
    public static bool IsNil(nint L, int index) => lua_type(L, index) == LuaType.Nil;

    public static bool IsPointer(nint L, int index) => lua_type(L, index) is LuaType.LightUserdata or LuaType.Nil;

    public static bool IsNumber(nint L, int index) => lua_type(L, index) == LuaType.Number;

    public static bool IsBoolean(nint L, int index) => lua_type(L, index) == LuaType.Boolean;

    public static bool IsString(nint L, int index) =>
        lua_type(L, index) is LuaType.String or LuaType.Nil || LuaStackOps.ToObject(L, index) is string;

    public static bool IsFunction(nint L, int index) => lua_type(L, index) is LuaType.Function or LuaType.Nil;

    public static bool IsTable(nint L, int index) => lua_type(L, index) is LuaType.Table or LuaType.Nil;

    /// <summary>An object of the class or one derived from it, or one that was released.</summary>
    public static unsafe bool IsObject<T>(nint L, int index) where T : class
    {
        if (lua_type(L, index) == LuaType.Nil)
            return true;
        var box = host_box(L, index);
        return box != null && box->Kind == LuaBoxKind.Object && LuaStackOps.ToObject(L, index) is T or null;
    }

    /// <summary>A structure or an enumeration object of exactly this type: a number is neither.</summary>
    public static bool IsStruct<T>(nint L, int index) where T : struct => LuaStackOps.ToObject(L, index) is T;

    public static bool IsValue<T>(nint L, int index) where T : struct => host_value_kind(L, index) == KindOf<T>();

    public static bool IsArray<T>(nint L, int index) => lua_type(L, index) switch
    {
        LuaType.Nil => true,
        LuaType.Table => host_value_kind(L, index) == LuaValueKind.None,
        LuaType.String => typeof(T) == typeof(byte),
        _ => LuaStackOps.ToObject(L, index) is T[],
    };

    /// <summary>The place of a result that is handed back: its value is never read.</summary>
    public static bool IsPlaceholder(nint L, int index) =>
        lua_type(L, index) is not (LuaType.Number or LuaType.Boolean or LuaType.String);

    public static bool IsInteger64(nint L, int index) =>
        lua_type(L, index) == LuaType.Number || LuaStackOps.ToAnyValue(L, index) is long or ulong;

    static LuaValueKind KindOf<T>()
    {
        if (typeof(T) == typeof(Vector2)) return LuaValueKind.Vector2;
        if (typeof(T) == typeof(Vector3)) return LuaValueKind.Vector3;
        if (typeof(T) == typeof(Vector4)) return LuaValueKind.Vector4;
        if (typeof(T) == typeof(Quaternion)) return LuaValueKind.Quaternion;
        if (typeof(T) == typeof(Colour)) return LuaValueKind.Colour;
        if (typeof(T) == typeof(Ray)) return LuaValueKind.Ray;
        if (typeof(T) == typeof(Bounds)) return LuaValueKind.Bounds;
        return typeof(T) == typeof(Engine.Plane) ? LuaValueKind.Plane : LuaValueKind.None;
    }
}
