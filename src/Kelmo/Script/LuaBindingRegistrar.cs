/*
 * Walks the module tree depth first and registers each declared binding under the module path
 * where the tree lists it. RegisterAll indexes the declarations by path and name, then Fill
 * recurses, opening and closing one module per node. A declaration whose path and name the tree
 * lacks is not registered here.
 */
using System.Diagnostics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Makes everything that is declared visible to scripts.</summary>
public static class LuaBindingRegistrar
{
    public static void RegisterAll(LuaVmState state)
    {
        var clock = Stopwatch.StartNew();
        // Two declarations with the same module and name make ToDictionary throw before any module
        // is opened.
        var declared = DeclaredBindings.All.ToDictionary(binding => (binding.Module, binding.Name));
        Fill(state, LuaModuleTree.Root, "", declared);
        ScriptLog.Info("Script classes registered in {0} s", (float)clock.Elapsed.TotalSeconds);
    }

    static void Fill(LuaVmState state, LuaModule module, string path, Dictionary<(string, string), LuaBinding> declared)
    {
        // Only the root has an empty path, so null opens it in place of a name.
        state.BeginModule(path.Length == 0 ? null : module.Name);
        foreach (var member in module.Members)
        {
            // A listed name without a declaration is passed over without a log line.
            if (declared.TryGetValue((path, member), out var binding))
                binding.Register(state);
        }

        // Children of the root get no leading dot: Engine, then Engine.UI, then Engine.UI.Image.
        // Declarations must use exactly this form.
        foreach (var inner in module.Modules)
            Fill(state, inner, path.Length == 0 ? inner.Name : $"{path}.{inner.Name}", declared);
        state.EndModule();
    }
}
