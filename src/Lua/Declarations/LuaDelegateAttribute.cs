using System.Diagnostics;

namespace Kelmo.Lua;

/// <summary>Gives scripts a function that makes a delegate of this type from a Lua function.</summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
[Conditional("DECLARATIONS")]
public sealed class LuaDelegateAttribute(string module, Type type) : Attribute
{
    public string Module { get; } = module;

    public Type Type { get; } = type;

    /// <summary>The function's name when it is not the type's.</summary>
    public string? Name { get; set; }
}
