/*
 * Copies collections recursively, carrying one map from each original to its copy through the
 * whole walk. Each copy enters the map before its inner collections are visited, so a list that
 * contains itself ends up as a copy that contains itself, and a collection reached twice is copied
 * once.
 */
using System.Collections;
using System.Runtime.CompilerServices;

namespace Kelmo;

/// <summary>Arrays, lists and dictionaries as scripts may have them: what they change there changes nothing in the host.</summary>
static class CollectionCopy
{
    /// <summary>Collections within a collection are copied too; any other value is itself.</summary>
    public static object? Of(object? value) => Of(value, new Dictionary<object, object>(ReferenceEqualityComparer.Instance));

    static object? Of(object? value, Dictionary<object, object> copies)
    {
        if (value is not (IList or IDictionary))
            return value;
        if (copies.TryGetValue(value, out var known))
            return known;
        // Very deep nesting raises an exception that can be caught, where a stack overflow would
        // end the process.
        RuntimeHelpers.EnsureSufficientExecutionStack();
        return value is IDictionary dictionary ? CopyOf(dictionary, copies) : CopyOf((IList)value, copies);
    }

    static IDictionary CopyOf(IDictionary dictionary, Dictionary<object, object> copies)
    {
        // The key type is kept, but values become object, because a copied value may have another
        // type than the original.
        var copy = (IDictionary)Make(typeof(Dictionary<,>), ArgumentOf(dictionary, typeof(IDictionary<,>)), typeof(object));
        copies.Add(dictionary, copy);
        foreach (DictionaryEntry entry in dictionary)
            copy[entry.Key] = Of(entry.Value, copies);
        return copy;
    }

    static IList CopyOf(IList list, Dictionary<object, object> copies)
    {
        var type = list is Array ? list.GetType().GetElementType()! : ArgumentOf(list, typeof(IList<>));
        var copy = list is Array array ? (IList)array.Clone() : (IList)Make(typeof(List<>), type);
        copies.Add(list, copy);
        if (list is not Array)
            foreach (var element in list)
                copy.Add(element);
        // Such elements hold no collections to replace, and an array of several dimensions cannot
        // be set through a single index.
        if (type.IsValueType || type == typeof(string) || list is Array { Rank: > 1 })
            return copy;
        // A copy that no longer fits the element type becomes null: in a List of
        // Dictionary<string, int>, the inner copy is a Dictionary<string, object>.
        for (var i = 0; i < copy.Count; i++)
            if (copy[i] is IList or IDictionary)
                copy[i] = Of(copy[i], copies) is var inner && type.IsInstanceOfType(inner) ? inner : null;
        return copy;
    }

    static object Make(Type collection, params Type[] arguments) =>
        Activator.CreateInstance(collection.MakeGenericType(arguments))!;

    /// <summary>
    /// The first type argument is the element type of a list or the key type of a dictionary;
    /// object stands in for collections without generics.
    /// </summary>
    static Type ArgumentOf(object collection, Type contract) => collection.GetType().GetInterfaces()
        .FirstOrDefault(candidate => candidate.IsGenericType && candidate.GetGenericTypeDefinition() == contract)
        ?.GetGenericArguments()[0] ?? typeof(object);
}
