using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>One way to call a function from a script: an overload with as many of its optional parameters as are given.</summary>
sealed class Form(BoundClass owner, IMethodSymbol method, int given, MemberOptions options)
{
    public IMethodSymbol Method { get; } = method;

    public MemberOptions Options { get; } = options;

    /// <summary>An extension method that joined a class; in its own library it is a function like the others.</summary>
    public bool IsExtension { get; } = IsJoined(owner, method);

    /// <summary>The object stands at slot 1.</summary>
    public bool HasSelf => Method.MethodKind != MethodKind.Constructor && !owner.IsShownStatic && (IsExtension || !Method.IsStatic);

    /// <summary>The parameters that are passed, in the order of the C# method.</summary>
    public ImmutableArray<IParameterSymbol> Parameters { get; } =
        method.Parameters.Skip(IsJoined(owner, method) ? 1 : 0).Take(given).ToImmutableArray();

    /// <summary>The same parameters in the order of the script's arguments.</summary>
    public IEnumerable<IParameterSymbol> Arguments => Options.Order.Length == Parameters.Length && Parameters.Length > 0
        ? Options.Order.Select(position => Parameters[position])
        : Parameters;

    public bool HasTail => Parameters.Length > 0 && Parameters[Parameters.Length - 1].IsParams;

    /// <summary>The number of arguments, the object included; with a tail the smallest number.</summary>
    public int Count => Parameters.Length + (HasSelf ? 1 : 0) - (HasTail ? 1 : 0);

    /// <summary>What stands at a slot, so that forms can be compared; slots count from 1.</summary>
    public (ITypeSymbol Type, bool IsOut) At(int slot)
    {
        if (HasSelf && slot == 1)
            return (owner.Type, false);
        var arguments = Arguments.ToList();
        var parameter = arguments[System.Math.Min(slot - (HasSelf ? 2 : 1), arguments.Count - 1)];
        return (parameter.IsParams ? ElementOf(parameter) : parameter.Type, parameter.RefKind == RefKind.Out);
    }

    public static ITypeSymbol ElementOf(IParameterSymbol tail) => tail.Type is IArrayTypeSymbol array
        ? array.ElementType
        : ((INamedTypeSymbol)tail.Type).TypeArguments[0];

    /// <summary>Every optional parameter adds a form.</summary>
    public static IEnumerable<Form> Of(BoundClass owner, IMethodSymbol method, MemberOptions options)
    {
        var skipped = IsJoined(owner, method) ? 1 : 0;
        var all = method.Parameters.Length - skipped;
        var required = method.Parameters.Skip(skipped).Count(parameter => !parameter.IsOptional);
        for (var given = required; given <= all; given++)
            yield return new Form(owner, method, given, options);
    }

    static bool IsJoined(BoundClass owner, IMethodSymbol method) => method.IsExtensionMethod && !owner.Type.IsStatic;
}
