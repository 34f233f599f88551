/*
 * Builds a state in which every binding of DeclaredBindings.All is registered, each between the
 * BeginModule and EndModule calls of its own module.
 */
namespace Kelmo.Lua.Tests;

/// <summary>A state with everything that this project declares.</summary>
static class BoundState
{
    internal static LuaVmState Create(long memoryLimit = 1 << 30)
    {
        DeclaredBindings.RegisterDelegates();
        var state = new LuaVmState(memoryLimit);
        state.BeginModule(null);
        foreach (var binding in DeclaredBindings.All)
        {
            // A binding with an empty module name goes straight into the module opened with null,
            // so no inner module is opened or closed.
            if (binding.Module.Length > 0)
                state.BeginModule(binding.Module);
            binding.Register(state);
            if (binding.Module.Length > 0)
                state.EndModule();
        }

        state.EndModule();
        return state;
    }
}
