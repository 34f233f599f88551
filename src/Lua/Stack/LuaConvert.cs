/*
 * Finds, for a .NET type, the pair of delegates that reads it from a Lua stack and pushes it
 * there. Common types are registered by the static constructor; for others, Make picks a generic
 * maker by the type's shape and calls it through reflection. LuaConvert<T> keeps the pair in a
 * static field, so that search happens once per type. Code that has only a Type object goes
 * through Boxed, whose readers lead back to LuaConvert<T>.
 */
using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>How values of one type cross: for elements of arrays, and for code that knows its types late.</summary>
public static class LuaConvert<T>
{
    static readonly (Func<nint, int, T?> Read, Action<nint, T?> Push) Ways = LuaConvert.For<T>();

    public static T? Read(nint L, int index) => Ways.Read(L, index);

    public static void Push(nint L, T? value) => Ways.Push(L, value);
}

static class LuaConvert
{
    /// <summary>
    /// Written by the static constructor only, so later lookups from several threads need no lock.
    /// Boxed grows at run time and therefore is concurrent.
    /// </summary>
    static readonly Dictionary<Type, (Delegate Read, Delegate Push)> Known = [];
    static readonly ConcurrentDictionary<Type, Func<nint, int, object?>> Boxed = new();

    static LuaConvert()
    {
        Add(LuaStackOps.CheckBoolean, LuaStackOps.PushBoolean);
        Add(LuaStackOps.CheckNumber, LuaStackOps.PushNumber);
        // A lambda, because the value must be widened to double and a delegate over float cannot
        // bind to a method that takes double.
        Add(LuaStackOps.CheckSingle, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckInt32, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckUInt32, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckInt16, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckUInt16, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckSByte, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckByte, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckChar, (L, value) => LuaStackOps.PushNumber(L, value));
        Add(LuaStackOps.CheckInt64, LuaStackOps.PushInt64);
        Add(LuaStackOps.CheckUInt64, LuaStackOps.PushUInt64);
        Add(LuaStackOps.CheckPointer, LuaStackOps.PushPointer);
        Add(LuaStackOps.CheckString, LuaStackOps.PushString);
        Add(LuaStackOps.ToAnyValue, LuaStackOps.PushAnyValue);
        Add(LuaStackOps.CheckVector2, LuaStackOps.PushVector2);
        Add(LuaStackOps.CheckVector3, LuaStackOps.PushVector3);
        Add(LuaStackOps.CheckVector4, LuaStackOps.PushVector4);
        Add(LuaStackOps.CheckQuaternion, LuaStackOps.PushQuaternion);
        Add(LuaStackOps.CheckColour, LuaStackOps.PushColour);
        Add(LuaStackOps.CheckRay, LuaStackOps.PushRay);
        Add(LuaStackOps.CheckBounds, LuaStackOps.PushBounds);
        Add<Engine.Plane>(LuaStackOps.CheckPlane, LuaStackOps.PushPlane);
        Add(LuaStackOps.CheckLuaFunction, LuaStackOps.PushLuaReference);
        Add(LuaStackOps.CheckLuaTable, LuaStackOps.PushLuaReference);
    }

    /// <summary>
    /// The casts need the exact delegate type. T is unconstrained, so T? on a value type is T
    /// itself: For&lt;int&gt; gives Func&lt;nint, int, int&gt;, while int? is a type of its own
    /// that goes through MakeNullable.
    /// </summary>
    internal static (Func<nint, int, T?> Read, Action<nint, T?> Push) For<T>()
    {
        var (read, push) = Known.TryGetValue(typeof(T), out var known) ? known : Make(typeof(T));
        return ((Func<nint, int, T?>)read, (Action<nint, T?>)push);
    }

    /// <summary>Reads a value as a type that is only known at run time.</summary>
    internal static object? Read(Type type, nint L, int index) => Boxed.GetOrAdd(type, MakeBoxed)(L, index);

    /// <summary>
    /// Delegate variance does not cover value types: a Func that returns int is no Func that
    /// returns object. BoxedReader adds the boxing.
    /// </summary>
    static Func<nint, int, object?> MakeBoxed(Type type) =>
        Generic(nameof(BoxedReader), type).CreateDelegate<Func<nint, int, object?>>();

    static object? BoxedReader<T>(nint L, int index) => LuaConvert<T>.Read(L, index);

    static void Add<T>(Func<nint, int, T> read, Action<nint, T> push) => Known[typeof(T)] = (read, push);

    static (Delegate Read, Delegate Push) Make(Type type)
    {
        // The order matters: enums and nullables are value types too, so both come before the
        // struct case, and MakeStruct<int?> would break its constraint. For int?, the argument is
        // int; for int[][], it is int[], whose own converter can then be looked up the same way.
        var (maker, argument) = type switch
        {
            { IsEnum: true } => (nameof(MakeEnum), type),
            { IsArray: true } => (nameof(MakeArray), type.GetElementType()!),
            _ when Nullable.GetUnderlyingType(type) is { } value => (nameof(MakeNullable), value),
            { IsValueType: true } => (nameof(MakeStruct), type),
            _ when type.IsSubclassOf(typeof(Delegate)) => (nameof(MakeDelegate), type),
            _ => (nameof(MakeObject), type),
        };
        return ((Delegate, Delegate))Generic(maker, argument).Invoke(null, null)!;
    }

    /// <summary>
    /// Finds methods by name among the non-public ones: making a maker public, or adding an
    /// overload of the same name, breaks the lookup at run time, not at compile time.
    /// </summary>
    static MethodInfo Generic(string method, Type argument) =>
        typeof(LuaConvert).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(argument);

    /// <summary>
    /// The lambda boxes the enum for PushAnyValue.
    /// </summary>
    static (Delegate, Delegate) MakeEnum<T>() where T : struct, Enum =>
        ((Func<nint, int, T>)LuaStackOps.CheckEnum<T>, (Action<nint, T>)((L, value) => LuaStackOps.PushAnyValue(L, value)));

    static (Delegate, Delegate) MakeArray<T>() =>
        ((Func<nint, int, T[]?>)LuaStackOps.CheckArray<T>, (Action<nint, T[]?>)LuaStackOps.PushSealed);

    static (Delegate, Delegate) MakeNullable<T>() where T : struct =>
        ((Func<nint, int, T?>)LuaStackOps.CheckNullable<T>, (Action<nint, T?>)LuaStackOps.PushNullable);

    static (Delegate, Delegate) MakeStruct<T>() where T : struct =>
        ((Func<nint, int, T>)LuaStackOps.CheckStruct<T>, (Action<nint, T>)LuaStackOps.PushStruct);

    /// <summary>
    /// Reached only by types derived from Delegate; Delegate itself is no subclass of itself and
    /// goes to MakeObject.
    /// </summary>
    static (Delegate, Delegate) MakeDelegate<T>() where T : Delegate =>
        ((Func<nint, int, T?>)LuaStackOps.CheckDelegate<T>, (Action<nint, T?>)LuaStackOps.PushSealed);

    static (Delegate, Delegate) MakeObject<T>() where T : class =>
        ((Func<nint, int, T?>)LuaStackOps.CheckObject<T>, (Action<nint, T?>)LuaStackOps.PushObject);
}
