using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo.Lua;

/// <summary>What the shim keeps for each Lua state; the layout is the beginning of its Host structure.</summary>
[StructLayout(LayoutKind.Sequential)]
unsafe struct LuaHost
{
    internal nint Running;
    internal nuint Used;
    internal nuint Limit;
    internal int Id;
    internal int Handler;
    internal int Trace;
    internal int Objects;
    internal int* Freed;
    internal int FreedCount;
    internal int FreedCapacity;
    internal Kinds ValueKinds;

    [InlineArray(16)]
    internal struct Kinds
    {
        Kind first;
    }

    internal struct Kind
    {
        internal int Meta;
        internal int Count;
        internal Keys FieldKeys;
    }

    [InlineArray(4)]
    internal struct Keys
    {
        int first;
    }
}
