/*
 * Both operators end in Mark, which only notes the delegate and the operation on the left operand
 * and returns that operand; subscribing waits until the script writes it back.
 */
namespace Kelmo.Lua;

/// <summary>event + function and event - function.</summary>
static unsafe class LuaEventClass
{
    internal static void Register(LuaVmState state)
    {
        state.BeginClass(typeof(LuaEventObject), typeof(object), "Event");
        state.RegisterMetamethod("__add", &Add);
        state.RegisterMetamethod("__sub", &Subtract);
        state.EndClass();
    }

    static int Add(nint L) => Mark(L, LuaEventOp.Add);

    static int Subtract(nint L) => Mark(L, LuaEventOp.Sub);

    static int Mark(nint L, LuaEventOp operation)
    {
        var target = LuaStackOps.Required<LuaEventObject>(L, 1);
        // Conversion comes first: if it throws, the earlier mark stays whole.
        target.Handler = (Delegate?)LuaConvert.Read(target.Type, L, 2);
        target.Operation = operation;
        LuaStackOps.PushCopyOf(L, 1);
        return 1;
    }
}
