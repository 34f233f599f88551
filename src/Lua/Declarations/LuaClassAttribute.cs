using System.Diagnostics;

namespace Kelmo.Lua;

/// <summary>Where a class's <c>New</c> comes from.</summary>
public enum LuaNew
{
    /// <summary>The public constructors; none for script components, which only scene objects make.</summary>
    Constructors,
    None,

    /// <summary>An all-zero value, whatever the arguments.</summary>
    Zero,
}

/// <summary>
/// Shows a type to scripts: every public member that it declares itself, overrides included, under its own name.
/// The generator writes the entries.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
[Conditional("DECLARATIONS")]
public sealed class LuaClassAttribute(string module, Type type) : Attribute
{
    public string Module { get; } = module;

    public Type Type { get; } = type;

    /// <summary>The class's name for scripts when it is not the type's.</summary>
    public string? Name { get; set; }

    /// <summary>The class whose members scripts find here too, when it is not the nearest bound base.</summary>
    public Type? Base { get; set; }

    /// <summary>Shows the members of one object, the type's <c>Current</c>, as members of the class itself.</summary>
    public bool Static { get; set; }

    public LuaNew New { get; set; }

    /// <summary>Static classes whose extension methods for this type become members, and bases whose members it shares.</summary>
    public Type[] Include { get; set; } = [];

    /// <summary>A static class with members written by hand: methods that take the Lua state and answer an int.</summary>
    public Type? Entries { get; set; }

    /// <summary>Public members that scripts do not see.</summary>
    public string[] Hide { get; set; } = [];

    /// <summary>Lets a number choose a form by an enumeration, in every member.</summary>
    public bool Numbers { get; set; }
}
