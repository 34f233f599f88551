/*
 * Reads the assembly's attributes through ReadAll and gives typed access to their arguments. The
 * two constructor arguments are required, and ReadAll passes over attributes where one is missing,
 * null or in error. Named arguments are optional, and absence gives null, false, 0 or an empty
 * list.
 */
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>An attribute of the declaration tables, with its arguments by name.</summary>
sealed class Declaration(AttributeData attribute)
{
    readonly Dictionary<string, TypedConstant> named = attribute.NamedArguments.ToDictionary(pair => pair.Key, pair => pair.Value);

    /// <summary>
    /// This and the next three properties cast the same two arguments, so the caller must know
    /// whether the attribute holds a text or a type there; the wrong one throws.
    /// </summary>
    public string First => (string)attribute.ConstructorArguments[0].Value!;

    public string Second => (string)attribute.ConstructorArguments[1].Value!;

    public INamedTypeSymbol FirstType => (INamedTypeSymbol)attribute.ConstructorArguments[0].Value!;

    public INamedTypeSymbol SecondType => (INamedTypeSymbol)attribute.ConstructorArguments[1].Value!;

    public Location Location => attribute.ApplicationSyntaxReference is { } syntax
        ? Location.Create(syntax.SyntaxTree, syntax.Span)
        : Location.None;

    public string? Text(string name) => named.TryGetValue(name, out var value) ? (string?)value.Value : null;

    public bool Flag(string name) => named.TryGetValue(name, out var value) && value.Value is true;

    /// <summary>
    /// The cast unboxes, so the argument must be an int or an enum based on int.
    /// </summary>
    public int Number(string name) => named.TryGetValue(name, out var value) ? (int)value.Value! : 0;

    public INamedTypeSymbol? Type(string name) =>
        named.TryGetValue(name, out var value) ? (INamedTypeSymbol?)value.Value : null;

    /// <summary>
    /// An array given as null has no elements to read and counts as absent.
    /// </summary>
    public ImmutableArray<T> List<T>(string name) => named.TryGetValue(name, out var value) && !value.IsNull
        ? value.Values.Select(item => (T)item.Value!).ToImmutableArray()
        : [];

    /// <summary>
    /// The key is the attribute class's full name, with any Attribute at its end.
    /// </summary>
    public static ILookup<string, Declaration> ReadAll(Compilation compilation) => compilation.Assembly.GetAttributes()
        .Where(attribute => attribute.AttributeClass?.ContainingNamespace.ToDisplayString() == "Kelmo.Lua"
            && attribute.ConstructorArguments.Length == 2
            && attribute.ConstructorArguments.All(argument => argument.Kind != TypedConstantKind.Error && !argument.IsNull))
        .ToLookup(attribute => attribute.AttributeClass!.Name, attribute => new Declaration(attribute));
}
