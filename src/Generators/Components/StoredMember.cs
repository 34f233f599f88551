using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>A field or property whose value content fills and copies take over.</summary>
sealed class StoredMember
{
    const string Mark = KnownTypes.Engine + "StoredAttribute";

    StoredMember(ISymbol symbol, ITypeSymbol type, string storedName, AttributeData? mark)
    {
        Symbol = symbol;
        Type = type;
        StoredName = storedName;
        IsMarked = mark != null;
        Varies = mark?.NamedArguments.Any(static argument => argument is { Key: "Varies", Value.Value: true }) == true;
    }

    public ISymbol Symbol { get; }

    public ITypeSymbol Type { get; }

    public string StoredName { get; }

    /// <summary>Marked by hand: then a type that cannot be stored is a mistake.</summary>
    public bool IsMarked { get; }

    /// <summary>Of no account when a copy is compared with its original.</summary>
    public bool Varies { get; }

    /// <summary>A private field is reached without its class's help.</summary>
    public bool NeedsAccessor => Symbol is IFieldSymbol { IsReadOnly: true } || !KnownTypes.IsReachable(Symbol);

    public bool CanBeRead => Symbol is not IPropertySymbol { GetMethod: null };

    public static List<StoredMember> Of(ITypeSymbol type)
    {
        var found = new List<StoredMember>();
        foreach (var member in type.GetMembers())
            if (!member.IsStatic && !member.IsImplicitlyDeclared && Take(member) is { } stored)
                found.Add(stored);
        return found;
    }

    public static bool IsMarkedClass(ITypeSymbol type) => KnownTypes.HasMark(type, Mark);

    static StoredMember? Take(ISymbol member)
    {
        var mark = KnownTypes.Mark(member, Mark);
        var type = member switch
        {
            IFieldSymbol field => field.Type,
            IPropertySymbol { SetMethod: not null, Parameters.IsEmpty: true } property => property.Type,
            _ => null,
        };
        var isStored = mark != null
            || member is IFieldSymbol { DeclaredAccessibility: Accessibility.Public, IsReadOnly: false }
            && !KnownTypes.HasMark(member, "global::System.NonSerializedAttribute");
        if (type == null || !isStored)
            return null;
        var name = mark?.ConstructorArguments.FirstOrDefault().Value as string ?? member.Name;
        return new StoredMember(member, type, name, mark);
    }
}
