namespace Kelmo.Lua;

/// <summary>The Lua side of one bound type. Its tables exist from its first mention on, as a base for instance.</summary>
sealed class LuaClass
{
    internal required string Name { get; set; }

    /// <summary>What scripts see: functions, and static variables through its metatable.</summary>
    internal required int Table { get; init; }

    internal required int Getters { get; init; }

    internal required int Setters { get; init; }

    /// <summary>The metatable of the class's objects.</summary>
    internal required int Metatable { get; init; }

    internal bool IsRegistered { get; set; }
}
