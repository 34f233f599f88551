/*
 * Describes one value member for EntryWriter, which picks the functions to write from these
 * answers. Nothing is stored but the symbol, the name and whether the class is shown as static.
 */
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>A property, field or event that scripts read and write like a field.</summary>
sealed class BoundVariable(ISymbol symbol, string? name, bool isShownStatic)
{
    public ISymbol Symbol { get; } = symbol;

    /// <summary>
    /// Roslyn's own name for an indexer, "this[]", could not be part of a function name such as
    /// get_Item.
    /// </summary>
    public string Name { get; } = name ?? (symbol is IPropertySymbol { IsIndexer: true } ? "Item" : symbol.Name);

    public bool IsStatic => Symbol.IsStatic || isShownStatic;

    public bool IsEvent => Symbol is IEventSymbol;

    public bool IsIndexer => Symbol is IPropertySymbol { IsIndexer: true };

    public ITypeSymbol Type => Symbol switch
    {
        IPropertySymbol property => property.Type,
        IFieldSymbol stored => stored.Type,
        _ => ((IEventSymbol)Symbol).Type,
    };

    public bool CanRead =>
        Symbol is not IPropertySymbol property || property.GetMethod?.DeclaredAccessibility == Accessibility.Public;

    /// <summary>Compiled scripts read numbers and vectors without leaving their code.</summary>
    public bool HasReader => !IsStatic && CanRead && !IsIndexer && (IsNumber || Crossing.IsVector(Type));

    /// <summary>
    /// A reader returns a double, which is exact for whole numbers only up to 2^53, so 64-bit
    /// integers are left out.
    /// </summary>
    bool IsNumber => Type.TypeKind == TypeKind.Enum
        || Type.SpecialType is >= SpecialType.System_SByte and <= SpecialType.System_Double
            and not (SpecialType.System_Int64 or SpecialType.System_UInt64 or SpecialType.System_Decimal);

    /// <summary>
    /// An event counts as writable because setting it adds or removes a handler.
    /// </summary>
    public bool CanWrite => Symbol switch
    {
        IPropertySymbol property => !IsIndexer
            && property.SetMethod is { DeclaredAccessibility: Accessibility.Public, IsInitOnly: false },
        IFieldSymbol stored => !stored.IsReadOnly && !stored.IsConst,
        _ => true,
    };
}
