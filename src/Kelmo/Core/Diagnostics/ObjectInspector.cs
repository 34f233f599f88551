using System.Collections;
using System.Reflection;

namespace Kelmo;

/// <summary>Lets scripts browse any object of the host: its elements, or its properties and fields, by name.</summary>
public class ObjectInspector
{
    const string NoValue = "none";
    const string NoType = "-";

    /// <summary>More than anybody reads; an array of many millions would fill the memory with rows.</summary>
    const int MostRows = 100_000;

    const BindingFlags OwnProperties = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
    const BindingFlags Fields = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    /// <summary>
    /// Null for a name that there is not, and for what holds nothing. Collections are copies: the host's own would not
    /// survive what scripts put there.
    /// </summary>
    public static object? GetMemberValue(object target, string name) =>
        CollectionCopy.Of(MembersOf(target).FirstOrDefault(member => member.Name == name).Value);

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

    public static OrderedDictionary<string, InspectorEntry> Inspect(object target) => ToEntries(MembersOf(target));

    /// <summary>Elements by their places, which count from 0.</summary>
    public static OrderedDictionary<string, InspectorEntry> InspectList(object target) => ToEntries(ElementsOf((IList)target));

    public static OrderedDictionary<string, InspectorEntry> InspectDictionary(object target) =>
        ToEntries(PairsOf((IDictionary)target));

    static IEnumerable<(string Name, object? Value)> MembersOf(object target)
    {
        ArgumentNullException.ThrowIfNull(target);
        return GetNodeKind(target.GetType()) switch
        {
            InspectorNodeKind.KeyValue => PairsOf((IDictionary)target),
            InspectorNodeKind.List => ElementsOf((IList)target),
            _ => PropertiesAndFieldsOf(target),
        };
    }

    static IEnumerable<(string Name, object? Value)> ElementsOf(IList list)
    {
        var place = 0;
        foreach (var element in list)
            yield return ($"[{place++}]", element);
    }

    static IEnumerable<(string Name, object? Value)> PairsOf(IDictionary dictionary)
    {
        foreach (DictionaryEntry entry in dictionary)
            yield return ($"[{entry.Key}]", entry.Value);
    }

    static IEnumerable<(string Name, object? Value)> PropertiesAndFieldsOf(object target)
    {
        foreach (var property in target.GetType().GetProperties(OwnProperties))
            if (property.GetIndexParameters().Length == 0)
                yield return (property.Name, Read(() => property.GetValue(target)));
        foreach (var field in target.GetType().GetFields(Fields))
            yield return (field.Name, Read(() => field.GetValue(target)));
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
    static OrderedDictionary<string, InspectorEntry> ToEntries(IEnumerable<(string Name, object? Value)> members)
    {
        var entries = new OrderedDictionary<string, InspectorEntry>();
        foreach (var (name, value) in members.Take(MostRows))
            entries.TryAdd(name, new InspectorEntry(value, RowOf(name, value)));
        return entries;
    }

    static InspectorField RowOf(string name, object? value)
    {
        var type = value?.GetType();
        return new InspectorField
        {
            name = name,
            typeName = type?.ToString() ?? NoType,
            valueText = value == null ? NoValue : Read(value.ToString) as string ?? NoValue,
            expandable = type != null && IsExpandable(type),
        };
    }

    /// <summary>Not numbers, texts and raw bytes.</summary>
    static bool IsExpandable(Type type) => !type.IsPrimitive && !type.IsEnum && type != typeof(string)
        && type != typeof(decimal) && type != typeof(byte[]) && type != typeof(MemoryStream);
}
