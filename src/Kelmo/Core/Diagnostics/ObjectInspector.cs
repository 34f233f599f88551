using System.Collections;
using System.Reflection;

namespace Kelmo;

/// <summary>Lets scripts browse any object of the host: its elements, or its properties and fields, by name.</summary>
public class ObjectInspector
{
    const string NoValue = "none";
    const string NoType = "-";
    const BindingFlags OwnProperties = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
    const BindingFlags Fields = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    /// <summary>Null for a name that there is not, and for what holds nothing.</summary>
    public static object? GetMemberValue(object target, string name) => Inspect(target).GetValueOrDefault(name)?.Value;

    public static List<InspectorField> ToRows(OrderedDictionary<string, InspectorEntry> entries) =>
        entries.Values.Select(static entry => entry.Row).ToList();

    public static List<InspectorField> InspectToRows(object target) => ToRows(Inspect(target));

    /// <summary>How objects of a type are shown.</summary>
    public static InspectorNodeKind GetNodeKind(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        if (typeof(IDictionary).IsAssignableFrom(type))
            return InspectorNodeKind.KeyValue;
        return typeof(IList).IsAssignableFrom(type) ? InspectorNodeKind.List : InspectorNodeKind.None;
    }

    public static OrderedDictionary<string, InspectorEntry> Inspect(object target)
    {
        ArgumentNullException.ThrowIfNull(target);
        return GetNodeKind(target.GetType()) switch
        {
            InspectorNodeKind.KeyValue => InspectDictionary(target),
            InspectorNodeKind.List => InspectList(target),
            _ => InspectMembers(target),
        };
    }

    /// <summary>Elements by their places, which count from 0.</summary>
    public static OrderedDictionary<string, InspectorEntry> InspectList(object target)
    {
        var entries = new OrderedDictionary<string, InspectorEntry>();
        foreach (var element in (IList)target)
            Add(entries, $"[{entries.Count}]", element);
        return entries;
    }

    public static OrderedDictionary<string, InspectorEntry> InspectDictionary(object target)
    {
        var entries = new OrderedDictionary<string, InspectorEntry>();
        foreach (DictionaryEntry entry in (IDictionary)target)
            Add(entries, $"[{entry.Key}]", entry.Value);
        return entries;
    }

    static OrderedDictionary<string, InspectorEntry> InspectMembers(object target)
    {
        var entries = new OrderedDictionary<string, InspectorEntry>();
        foreach (var property in target.GetType().GetProperties(OwnProperties))
            if (property.GetIndexParameters().Length == 0)
                Add(entries, property.Name, Read(() => property.GetValue(target)));
        foreach (var field in target.GetType().GetFields(Fields))
            Add(entries, field.Name, Read(() => field.GetValue(target)));
        return entries;
    }

    /// <summary>Many properties only answer at certain times.</summary>
    static object? Read(Func<object?> member)
    {
        try
        {
            return member();
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            return null;
        }
    }

    /// <summary>The first of a name counts.</summary>
    static void Add(OrderedDictionary<string, InspectorEntry> entries, string name, object? value)
    {
        var type = value?.GetType();
        entries.TryAdd(name, new InspectorEntry(value, new InspectorField
        {
            name = name,
            typeName = type?.ToString() ?? NoType,
            valueText = value == null ? NoValue : Read(value.ToString) as string ?? NoValue,
            expandable = type != null && IsExpandable(type),
        }));
    }

    /// <summary>Not numbers, texts and raw bytes.</summary>
    static bool IsExpandable(Type type) => !type.IsPrimitive && !type.IsEnum && type != typeof(string)
        && type != typeof(decimal) && type != typeof(byte[]) && type != typeof(MemoryStream);
}
