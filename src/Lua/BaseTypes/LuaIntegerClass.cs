/*
 * Registers a Lua class for the integer type T. Each function reads its operands from the stack as
 * T, computes in C# and leaves one result through Push. Since both operands become T first, a
 * number may stand on either side.
 */
using System.Numerics;

namespace Kelmo.Lua;

/// <summary>64-bit integers, which a Lua number cannot hold exactly. They compute with each other and with numbers.</summary>
static unsafe class LuaIntegerClass
{
    internal static void Register<T>(LuaVmState state, string name) where T : unmanaged, IBinaryInteger<T>
    {
        state.BeginClass(typeof(T), typeof(object), name);
        state.RegisterFunction("New", &New<T>);
        state.RegisterFunction("ToString", &Text<T>);
        state.RegisterFunction("ToNumber", &Number<T>);
        state.RegisterMetamethod("__add", &Add<T>);
        state.RegisterMetamethod("__sub", &Subtract<T>);
        state.RegisterMetamethod("__mul", &Multiply<T>);
        state.RegisterMetamethod("__div", &Divide<T>);
        state.RegisterMetamethod("__mod", &Remainder<T>);
        state.RegisterMetamethod("__eq", &Equal<T>);
        state.RegisterMetamethod("__lt", &Less<T>);
        state.RegisterMetamethod("__le", &LessOrEqual<T>);
        state.EndClass();
    }

    static T Read<T>(nint L, int index) => LuaConvert<T>.Read(L, index)!;

    /// <summary>
    /// Infers T from the value: comparisons push a boolean, Text a string, Number a double.
    /// </summary>
    static int Push<T>(nint L, T value)
    {
        LuaConvert<T>.Push(L, value);
        return 1;
    }

    static int New<T>(nint L) => Push(L, Read<T>(L, 1));

    static int Text<T>(nint L) => Push(L, Read<T>(L, 1)!.ToString());

    /// <summary>
    /// A double has 53 bits of precision: 9007199254740993 comes out as 9007199254740992.
    /// </summary>
    static int Number<T>(nint L) where T : IBinaryInteger<T> => Push(L, double.CreateSaturating(Read<T>(L, 1)));

    static int Add<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) + Read<T>(L, 2));

    static int Subtract<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) - Read<T>(L, 2));

    static int Multiply<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) * Read<T>(L, 2));

    /// <summary>
    /// Rounds toward zero, so -7 / 2 gives -3; a zero divisor throws.
    /// </summary>
    static int Divide<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) / Read<T>(L, 2));

    /// <summary>
    /// The sign follows the left operand: -7 % 3 gives -1, where Lua's own numbers give 2.
    /// </summary>
    static int Remainder<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) % Read<T>(L, 2));

    /// <summary>
    /// Lua asks __eq only about two values of the same type; against a plain number, == is false
    /// without a call.
    /// </summary>
    static int Equal<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) == Read<T>(L, 2));

    static int Less<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) < Read<T>(L, 2));

    static int LessOrEqual<T>(nint L) where T : IBinaryInteger<T> => Push(L, Read<T>(L, 1) <= Read<T>(L, 2));
}
