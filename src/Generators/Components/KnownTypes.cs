/*
 * Answers questions about symbols by comparing their fully qualified names with text, so no symbol
 * for an engine type has to be looked up first. Name produces the form that the comparisons rely
 * on, and the base class and attribute checks go through it.
 */
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>Questions about types and members, asked by full name.</summary>
static class KnownTypes
{
    public const string Engine = "global::Kelmo.Engine.";

    /// <summary>
    /// Names start with global:: except for types with a C# keyword, which come out as int or
    /// string, and optional ones, as int?. Tables keyed by this text must use the same spelling.
    /// </summary>
    public static string Name(ITypeSymbol type) => type.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    public static bool IsComponent(ITypeSymbol type) => Derives(type, Engine + "Component");

    public static bool IsEngineObject(ITypeSymbol type) => Derives(type, Engine + "EngineObject");

    /// <summary>Generated code stands beside the classes: it sees what the whole assembly sees.</summary>
    public static bool IsReachable(ISymbol symbol) => symbol.DeclaredAccessibility is
        Accessibility.Public or Accessibility.Internal or Accessibility.ProtectedOrInternal
        && (symbol.ContainingType is null || IsReachable(symbol.ContainingType));

    public static bool HasMark(ISymbol symbol, string name) => Mark(symbol, name) != null;

    /// <summary>
    /// Only attributes written on the symbol itself count, and the attribute class must match
    /// exactly; one derived from it is not found.
    /// </summary>
    public static AttributeData? Mark(ISymbol symbol, string name) =>
        symbol.GetAttributes().FirstOrDefault(mark => mark.AttributeClass is { } type && Name(type) == name);

    /// <summary>Whether generated code can write <c>new T()</c>.</summary>
    public static bool CanCreate(INamedTypeSymbol type) => !type.IsAbstract
        && type.InstanceConstructors.Any(static one => one.Parameters.IsEmpty && IsReachable(one))
        && !type.GetMembers().Any(static member => member is IFieldSymbol { IsRequired: true } or IPropertySymbol { IsRequired: true });

    /// <summary>
    /// Starts at the type itself, so Component counts as a component. The walk ends with false when
    /// no base is left.
    /// </summary>
    static bool Derives(ITypeSymbol type, string name)
    {
        for (var level = type; level != null; level = level.BaseType)
            if (Name(level) == name)
                return true;
        return false;
    }
}
