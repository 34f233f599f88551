using System.Reflection;

namespace Kelmo.Demos;

/// <summary>One scene to look at. The class name is what <c>./run --demo NAME</c> takes.</summary>
public abstract class Demo
{
    /// <summary>One line for the list of demos.</summary>
    public abstract string Summary { get; }

    public static IReadOnlyList<Demo> All { get; } = Assembly.GetExecutingAssembly().GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Demo)) && !type.IsAbstract)
        .OrderBy(type => type.Name, StringComparer.Ordinal)
        .Select(type => (Demo)Activator.CreateInstance(type)!)
        .ToArray();

    public static Demo? Find(string name) =>
        All.FirstOrDefault(demo => demo.GetType().Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Fills the empty world.</summary>
    public abstract void Build();
}
