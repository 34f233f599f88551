using System.Diagnostics;

namespace Kelmo.Lua;

/// <summary>What is unusual about one member of a bound class. On an open generic type it holds for all its kinds.</summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
[Conditional("DECLARATIONS")]
public sealed class LuaMemberAttribute(Type type, string member) : Attribute
{
    public Type Type { get; } = type;

    public string Member { get; } = member;

    /// <summary>The name for scripts. Members that share one are told apart by their arguments.</summary>
    public string? Name { get; set; }

    /// <summary>A second name.</summary>
    public string? Also { get; set; }

    /// <summary>Lets a number choose a form by an enumeration, where otherwise only an enumeration object does.</summary>
    public bool Numbers { get; set; }

    /// <summary>Looks at the types of all arguments, also where their number says enough: nothing is converted.</summary>
    public bool Exact { get; set; }

    /// <summary>Results handed back through parameters are nil when the member answers false.</summary>
    public bool NilOnFalse { get; set; }

    /// <summary>An array comes back alone, without the number of its elements.</summary>
    public bool Uncounted { get; set; }

    /// <summary>Errors of scripts that run inside the call, and that the engine only logs, reach the caller afterwards.</summary>
    public bool PassesErrors { get; set; }

    /// <summary>Positions of the parameters, counted from 0, in the order in which scripts pass them.</summary>
    public int[] Order { get; set; } = [];
}
