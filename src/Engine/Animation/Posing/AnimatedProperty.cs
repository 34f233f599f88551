/*
 * Turns a component class and a member name into two compiled delegates, one that reads the member
 * as a float and one that writes it. Of looks in a shared cache and calls Build on a miss. Build
 * finds the member by reflection, makes expression trees with conversions from and to float, and
 * compiles them, so reflection is paid for once and not on each access.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Kelmo.Engine;

/// <summary>
/// Reads and writes a public number of a component class, or a part of one: "Intensity", "Colour.A", "Enabled".
/// </summary>
internal sealed class AnimatedProperty
{
    const BindingFlags Reachable = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;

    /// <summary>
    /// The key compares names by case although Member does not, so "intensity" and "Intensity" get
    /// an entry each. A Build that throws leaves no entry.
    /// </summary>
    static readonly ConcurrentDictionary<(Type Type, string Name), AnimatedProperty> Known = new();

    AnimatedProperty(Func<Component, float> read, Action<Component, float> write) => (Read, Write) = (read, write);

    public Func<Component, float> Read { get; }

    public Action<Component, float> Write { get; }

    /// <exception cref="ArgumentException">The class has no such number that can be written.</exception>
    public static AnimatedProperty Of(Type type, string name) =>
        Known.GetOrAdd((type, name), static key => Build(key.Type, key.Name));

    static AnimatedProperty Build(Type type, string name)
    {
        var names = name.Split('.');
        var target = Expression.Parameter(typeof(Component));
        var number = Expression.Parameter(typeof(float));
        var whole = Member(Expression.Convert(target, type), names[0]);
        if (names.Length == 1)
            return Compile(ToNumber(whole), Expression.Assign(whole, FromNumber(number, whole.Type)));

        // A part is written through a copy of the whole, which only makes sense for a value type,
        // and only one level deep.
        if (names.Length > 2 || !whole.Type.IsValueType)
            throw new ArgumentException($"{type.Name}.{name} cannot be animated");
        // Setting a part of a struct that a property returns would change a temporary. For
        // "Colour.A" and 0.5 the block copies Colour, sets A of the copy to 0.5 and assigns the
        // copy back.
        var copy = Expression.Variable(whole.Type);
        var part = Member(copy, names[1]);
        var write = Expression.Block(
            [copy],
            Expression.Assign(copy, whole),
            Expression.Assign(part, FromNumber(number, part.Type)),
            Expression.Assign(whole, copy));
        return Compile(ToNumber(Member(whole, names[1])), write);

        AnimatedProperty Compile(Expression reading, Expression writing) => new(
            Expression.Lambda<Func<Component, float>>(reading, target).Compile(),
            Expression.Lambda<Action<Component, float>>(writing, target, number).Compile());
    }

    static MemberExpression Member(Expression owner, string name)
    {
        // Fields come before properties. A readonly field is passed over, and a property needs a
        // public setter.
        if (owner.Type.GetField(name, Reachable) is { IsInitOnly: false } field)
            return Expression.Field(owner, field);
        if (owner.Type.GetProperty(name, Reachable) is { CanRead: true, SetMethod.IsPublic: true } property)
            return Expression.Property(owner, property);
        throw new ArgumentException($"{owner.Type.Name} has no {name} that can be animated");
    }

    static Expression ToNumber(Expression value) => value.Type == typeof(bool)
        ? Expression.Condition(value, Expression.Constant(1f), Expression.Constant(0f))
        : IsNumber(value.Type) ? Expression.Convert(value, typeof(float)) : throw NoNumber(value.Type);

    /// <summary>
    /// A bool turns true from 0.5 up, and an int loses its fraction: 2.9 is written as 2.
    /// </summary>
    static Expression FromNumber(Expression number, Type type) => type == typeof(bool)
        ? Expression.GreaterThanOrEqual(number, Expression.Constant(0.5f))
        : IsNumber(type) ? Expression.Convert(number, type) : throw NoNumber(type);

    static bool IsNumber(Type type) => type == typeof(float) || type == typeof(int);

    static ArgumentException NoNumber(Type type) => new($"a {type.Name} is no number that can be animated");
}
