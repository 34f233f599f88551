using System.Collections.Concurrent;
using System.Reflection;

namespace Kelmo.Engine;

/// <summary>
/// What the engine knows of a component class. Generated code registers one for every class; private classes, which it
/// cannot reach, are examined at run time and store nothing.
/// </summary>
public sealed class ComponentType
{
    static readonly ConcurrentDictionary<Type, ComponentType> Known = new();
    static readonly ConcurrentDictionary<string, ComponentType> Names = new(StringComparer.Ordinal);

    readonly Type type;
    readonly Func<Component>? create;
    readonly string[] fields;
    readonly FieldReader? read;
    readonly FieldCopier? copy;
    readonly FieldComparer? compare;
    readonly ComponentType? parent;

    /// <param name="callbacks">Those that the class itself overrides.</param>
    /// <param name="fields">Names of the fields that the class itself stores.</param>
    public ComponentType(
        Type type,
        Func<Component>? create,
        ScriptCallbacks callbacks,
        string[] fields,
        FieldReader? read,
        FieldCopier? copy,
        FieldComparer? compare)
    {
        this.type = type;
        this.create = create;
        this.fields = fields;
        this.read = read;
        this.copy = copy;
        this.compare = compare;
        parent = type == typeof(Component) ? null : Of(type.BaseType!);
        IsTransform = typeof(Transform).IsAssignableFrom(type);
        Callbacks = callbacks | (parent?.Callbacks ?? ScriptCallbacks.None);
        InheritedFields = parent == null ? 0 : parent.InheritedFields + parent.fields.Length;
    }

    public delegate void FieldReader(Component target, int field, ref ValueReader value);

    public delegate void FieldCopier(Component from, Component to, CopyMap map);

    public delegate bool FieldComparer(Component original, Component copy, CopyMap map);

    /// <summary>The bare class name for the engine's own types, with the namespace for all others.</summary>
    public string Name => NameOf(type);

    internal Type Type => type;

    /// <summary>Everything that is stored of a component, what it inherits first.</summary>
    internal IEnumerable<string> FieldNames => parent == null ? fields : parent.FieldNames.Concat(fields);

    internal bool IsTransform { get; }

    internal ScriptCallbacks Callbacks { get; }

    int InheritedFields { get; }

    /// <summary>The first class of a name stays: a program part may be loaded a second time.</summary>
    public static void Register(ComponentType type)
    {
        Known[type.type] = type;
        Names.TryAdd(type.Name, type);
    }

    /// <summary>The component class of that name; null when there is none.</summary>
    public static Type? TypeNamed(string name) => Find(name)?.type;

    /// <summary>Null for a name that no loaded program part has registered.</summary>
    internal static ComponentType? Find(string name) => Names.GetValueOrDefault(name);

    internal static ComponentType Of(Type type) => Known.TryGetValue(type, out var known)
        ? known
        : Known.GetOrAdd(type, static key => new ComponentType(key, FactoryOf(key), Overrides(key), [], null, null, null));

    internal static string NameOf(Type type) =>
        type.Assembly == typeof(ComponentType).Assembly ? type.Name : type.FullName!.Replace('+', '.');

    internal Component Create() =>
        create != null ? create() : throw new ArgumentException($"{type.Name} is not a component that can be added");

    /// <summary>The number under which <see cref="Read"/> fills the field; -1 when the class has no such field.</summary>
    internal int FieldNumber(string name)
    {
        var own = Array.IndexOf(fields, name);
        return own >= 0 ? InheritedFields + own : parent?.FieldNumber(name) ?? -1;
    }

    internal void Read(Component target, int field, ref ValueReader value)
    {
        if (field < InheritedFields)
            parent!.Read(target, field, ref value);
        else
            read!(target, field - InheritedFields, ref value);
    }

    internal void Copy(Component from, Component to, CopyMap map)
    {
        parent?.Copy(from, to, map);
        copy?.Invoke(from, to, map);
    }

    /// <summary>False when a stored field holds something else than the copy was given.</summary>
    internal bool IsSame(Component original, Component copy, CopyMap map) =>
        parent?.IsSame(original, copy, map) != false && compare?.Invoke(original, copy, map) != false;

    static Func<Component>? FactoryOf(Type type) => typeof(Component).IsAssignableFrom(type) && !type.IsAbstract
        ? () => (Component)Activator.CreateInstance(type, nonPublic: true)!
        : null;

    static ScriptCallbacks Overrides(Type type)
    {
        const BindingFlags Own =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var found = ScriptCallbacks.None;
        foreach (var method in type.GetMethods(Own))
            if (method.GetBaseDefinition() != method && Enum.TryParse<ScriptCallbacks>(method.Name, out var callback))
                found |= callback;
        return found;
    }
}
