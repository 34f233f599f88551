namespace Kelmo.Lua;

/// <summary>One generated class or delegate constructor: where it belongs, how it is registered, what scripts see of it.</summary>
public readonly unsafe struct LuaBinding(string module, string name, delegate*<LuaVmState, void> register, string? surface = null)
{
    readonly delegate*<LuaVmState, void> register = register;

    public string Module { get; } = module;

    public string Name { get; } = name;

    /// <summary>The members as JSON; none for a delegate constructor.</summary>
    public string? Surface { get; } = surface;

    public void Register(LuaVmState state) => register(state);
}
