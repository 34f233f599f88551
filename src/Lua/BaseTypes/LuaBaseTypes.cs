/*
 * Registers the classes that scripts find under the modules Host and Engine, and holds the small
 * callbacks behind enumerations and enumerators. Each callback reads its object from stack
 * position 1, pushes one result and returns 1, the number of results. Register delegates events,
 * 64-bit integers and collections to classes of their own.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>Classes that every state has, whatever is bound: the root of all others and the host's collections.</summary>
static unsafe class LuaBaseTypes
{
    internal static void Register(LuaVmState state)
    {
        // Opens the outermost module, which the last EndModule closes; each Begin needs its End in
        // reverse order.
        state.BeginModule(null);
        state.BeginModule("Host");
        // Comes first because the classes registered here after it name object as their base.
        state.BeginClass(typeof(object), null, "Object");
        state.RegisterFunction("ToString", &LuaStackOps.ObjectToString);
        state.EndClass();
        state.BeginClass(typeof(Type), typeof(object), "Type");
        state.RegisterFunction("Of", &LuaElementTypes.Of);
        state.EndClass();
        state.BeginClass(typeof(Delegate), typeof(object), "Delegate");
        state.EndClass();
        state.BeginClass(typeof(Enum), typeof(object), "Enumeration");
        state.RegisterVariable("Value", &EnumValue, null);
        state.EndClass();
        state.BeginClass(typeof(IEnumerator), typeof(object), "Enumerator");
        state.RegisterFunction("Next", &Next);
        state.RegisterVariable("Current", &Current, null);
        state.EndClass();
        LuaEventClass.Register(state);
        LuaIntegerClass.Register<long>(state, "Int64");
        LuaIntegerClass.Register<ulong>(state, "UInt64");
        LuaCollectionClasses.Register(state);
        state.EndModule();
        state.BeginModule("Engine");
        state.BeginClass(typeof(EngineObject), typeof(object), "EngineObject");
        state.RegisterFunction("Equal", &LuaEquality.Equal);
        state.EndClass();
        state.EndModule();
        state.EndModule();
    }

    static int EnumValue(nint L)
    {
        LuaStackOps.PushAnyValue(L, LuaStackOps.CheckObject<Enum>(L, 1));
        return 1;
    }

    /// <summary>
    /// Moves on and tells whether there is an element. By the enumerator's contract a script calls
    /// it before it first reads Current.
    /// </summary>
    static int Next(nint L)
    {
        LuaStackOps.CheckArgCount(L, 1);
        LuaStackOps.PushBoolean(L, LuaStackOps.Required<IEnumerator>(L, 1).MoveNext());
        return 1;
    }

    static int Current(nint L)
    {
        LuaStackOps.PushAnyValue(L, LuaStackOps.Required<IEnumerator>(L, 1).Current);
        return 1;
    }
}
