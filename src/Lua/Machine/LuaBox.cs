using System.Runtime.InteropServices;

namespace Kelmo.Lua;

enum LuaBoxKind : uint
{
    Object,
    Int64,
    UInt64,
}

/// <summary>How the memory of a host userdata begins: with a place in the object table, or a 64-bit integer.</summary>
[StructLayout(LayoutKind.Explicit, Size = 16)]
struct LuaBox
{
    /// <summary>The shim's MAGIC.</summary>
    internal const uint Mark = 0x4b4c4d4f;

    [FieldOffset(0)] internal uint Magic;
    [FieldOffset(4)] internal LuaBoxKind Kind;
    [FieldOffset(8)] internal int State;
    [FieldOffset(12)] internal int Slot;
    [FieldOffset(8)] internal long Integer;
}
