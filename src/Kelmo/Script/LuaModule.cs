namespace Kelmo;

/// <summary>A table of the scripts' world: the classes in it, the functions that make delegates, and tables inside it.</summary>
sealed class LuaModule(string name, string classes = "", string delegates = "", params LuaModule[] modules)
{
    public string Name { get; } = name;

    /// <summary>Classes, then delegate constructors.</summary>
    public IEnumerable<string> Members { get; } =
        $"{classes} {delegates}".Split(' ', StringSplitOptions.RemoveEmptyEntries);

    public LuaModule[] Modules { get; } = modules;
}
