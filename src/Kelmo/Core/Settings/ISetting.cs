using System.Reflection;

namespace Kelmo;

/// <summary>A setting as the client declares it, whatever a package says: for tools that write packages, or check them.</summary>
internal interface ISetting
{
    static IEnumerable<ISetting> All =>
        from type in typeof(ISetting).Assembly.GetTypes()
        from member in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        where typeof(ISetting).IsAssignableFrom(member.FieldType)
        select (ISetting)member.GetValue(null)!;

    string Name { get; }

    object? Usual { get; }
}
