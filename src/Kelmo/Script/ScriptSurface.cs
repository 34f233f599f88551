using Kelmo.Lua;

namespace Kelmo;

/// <summary>The list of everything that scripts can see.</summary>
public static class ScriptSurface
{
    /// <summary>Registers all classes in a state of their own and writes their members as JSON.</summary>
    public static void Write(string file)
    {
        using (var state = new LuaVmState())
            LuaBindingRegistrar.RegisterAll(state);
        var classes = DeclaredBindings.All.Select(binding => binding.Surface).Where(surface => surface is not null);
        File.WriteAllText(file, $"[\n{string.Join(",\n", classes)}\n]\n");
    }
}
