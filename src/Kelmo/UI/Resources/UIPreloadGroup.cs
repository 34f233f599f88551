using Kelmo.Lua;

namespace Kelmo;

/// <summary>Templates that a script wants to have in memory together.</summary>
sealed class UIPreloadGroup(int id, IEnumerable<string> paths, LuaFunctionRef? function)
{
    public int Id => id;

    /// <summary>Those that are not in memory yet, with everything on them.</summary>
    public HashSet<string> Missing { get; } = new(paths, StringComparer.Ordinal);

    /// <summary>Gets the number when the last one is in.</summary>
    public LuaFunctionRef? Function => function;
}
