using System.Reflection;

namespace Kelmo.Demos;

/// <summary>One scene to look at. Its name is what <c>./run --demo NAME</c> takes.</summary>
public abstract class Demo
{
    public virtual string Name => GetType().Name;

    /// <summary>One line for the list of demos.</summary>
    public abstract string Summary { get; }

    public static IReadOnlyList<Demo> All { get; } = Assembly.GetExecutingAssembly().GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Demo)) && type.GetConstructor([]) != null)
        .Select(type => (Demo)Activator.CreateInstance(type)!)
        .Concat(ScriptDemo.Embedded)
        .OrderBy(demo => demo.Name, StringComparer.Ordinal)
        .ToArray();

    public static Demo? Find(string name) =>
        All.FirstOrDefault(demo => demo.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Fills the empty world.</summary>
    public abstract void Build();
}
