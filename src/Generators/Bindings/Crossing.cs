/*
 * Chooses, from a type's symbol, the text of the runtime call that carries its values. Read gives
 * an expression, Push a whole statement with its semicolon, and Test a condition or null.
 * EntryWriter and DelegateWriter put these texts into functions where a local L holds the state.
 * All three take the first arm that fits, so special types stand before the general ones for
 * structs and objects. OwnName and ValueOfNullable are the tests they share.
 */
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>How a type crosses between scripts and the host: the code that reads, tests and pushes it.</summary>
static class Crossing
{
    static readonly SymbolDisplayFormat FullName = SymbolDisplayFormat.FullyQualifiedFormat;

    /// <summary>
    /// The name starts with global:: where it has a namespace, so it means the same whatever the
    /// generated file imports.
    /// </summary>
    public static string NameOf(ITypeSymbol type) => type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString(FullName);

    /// <summary>
    /// Delegates with ref, out or in parameters are refused because their adapters take parameters
    /// by value only. The comparison with true lets types that are not delegates pass, for which
    /// the chain gives null.
    /// </summary>
    public static bool IsPossible(ITypeSymbol type) => type.TypeKind is not (TypeKind.Pointer or TypeKind.FunctionPointer)
        && !type.IsRefLikeType
        && type is not ITypeParameterSymbol
        && (type as INamedTypeSymbol)?.DelegateInvokeMethod?.Parameters.Any(parameter => parameter.RefKind != RefKind.None) != true;

    /// <summary>
    /// The slot is text, either a number or an expression such as call.First. For slot 2, int gives
    /// Ops.CheckInt32(L, 2) and int? gives Ops.CheckNullable&lt;int&gt;(L, 2). OwnName and
    /// ValueOfNullable must come before the arm for value types, which would take Vector3 and int?
    /// as plain structs.
    /// </summary>
    public static string Read(ITypeSymbol type, string slot)
    {
        var name = NameOf(type);
        return type switch
        {
            { SpecialType: SpecialType.System_Object } => $"Ops.ToAnyValue(L, {slot})",
            _ when OwnName(type) is { } own => $"Ops.Check{own}(L, {slot})",
            _ when ValueOfNullable(type) is { } value => $"Ops.CheckNullable<{NameOf(value)}>(L, {slot})",
            IArrayTypeSymbol { ElementType.SpecialType: SpecialType.System_Byte } => $"Ops.CheckBytes(L, {slot})",
            IArrayTypeSymbol array => $"Ops.CheckArray<{NameOf(array.ElementType)}>(L, {slot})",
            { TypeKind: TypeKind.Enum } => $"Ops.CheckEnum<{name}>(L, {slot})",
            { TypeKind: TypeKind.Delegate } => $"Ops.CheckDelegate<{name}>(L, {slot})",
            { IsValueType: true } => $"Ops.CheckStruct<{name}>(L, {slot})",
            _ when IsEngineObject(type) => $"Ops.CheckArgument<{name}>(L, {slot})",
            _ => $"Ops.CheckObject<{name}>(L, {slot})",
        };
    }

    /// <summary>Tells forms of the same length apart. Null when any value passes.</summary>
    public static string? Test(ITypeSymbol type, string slot, bool numbers)
    {
        var name = NameOf(type);
        // The 64-bit integers lie inside the range from Char to Double, so their arm has to come
        // before it. With slot 2, int? becomes (Match.IsNil(L, 2) || Match.IsNumber(L, 2)). An
        // enum passes as a number only when numbers is true; otherwise it falls to the test for
        // structs.
        return type switch
        {
            { SpecialType: SpecialType.System_Object } => null,
            { SpecialType: SpecialType.System_Boolean } => $"Match.IsBoolean(L, {slot})",
            { SpecialType: SpecialType.System_String } => $"Match.IsString(L, {slot})",
            { SpecialType: SpecialType.System_Int64 or SpecialType.System_UInt64 } => $"Match.IsInteger64(L, {slot})",
            { SpecialType: SpecialType.System_IntPtr } => $"Match.IsPointer(L, {slot})",
            { SpecialType: >= SpecialType.System_Char and <= SpecialType.System_Double } => $"Match.IsNumber(L, {slot})",
            _ when ValueOfNullable(type) is { } value =>
                Test(value, slot, numbers) is { } test ? $"(Match.IsNil(L, {slot}) || {test})" : null,
            IArrayTypeSymbol array => $"Match.IsArray<{NameOf(array.ElementType)}>(L, {slot})",
            { TypeKind: TypeKind.Enum } when numbers => $"(Match.IsNumber(L, {slot}) || Match.IsStruct<{name}>(L, {slot}))",
            { Name: "LuaFunctionRef" } => $"Match.IsFunction(L, {slot})",
            { Name: "LuaTableRef" } => $"Match.IsTable(L, {slot})",
            { IsValueType: true } when OwnName(type) is not null => $"Match.IsValue<{name}>(L, {slot})",
            { IsValueType: true } => $"Match.IsStruct<{name}>(L, {slot})",
            _ => $"Match.IsObject<{name}>(L, {slot})",
        };
    }

    public static string Push(ITypeSymbol type, string value)
    {
        // The 64-bit integers are kept out of this range and reach OwnName below, which gives
        // Ops.PushInt64 or Ops.PushUInt64.
        if (type.SpecialType is >= SpecialType.System_Char and <= SpecialType.System_Double
            and not (SpecialType.System_Int64 or SpecialType.System_UInt64))
            return $"Ops.PushNumber(L, {value});";
        // The Lua references and Type also have names in OwnName, so their arms must come first to
        // get a push of another name. A sequence is pushed as its enumerator, and the ?. turns a
        // null sequence into a null enumerator. EntryWriter may put the result between if and
        // else, so it must remain a single statement.
        return type switch
        {
            { SpecialType: SpecialType.System_Object } => $"Ops.PushAnyValue(L, {value});",
            { TypeKind: TypeKind.Enum } => $"Ops.PushNumber(L, (long)({value}));",
            { Name: "LuaFunctionRef" or "LuaTableRef" } => $"Ops.PushLuaReference(L, {value});",
            { Name: "Type" } => $"Ops.PushSealed(L, {value});",
            _ when OwnName(type) is { } own => $"Ops.Push{own}(L, {value});",
            _ when ValueOfNullable(type) is not null => $"Ops.PushNullable(L, {value});",
            { IsValueType: true, Name: "Touch" or "RayHit" } => $"Ops.Push{type.Name}(L, {value});",
            { IsValueType: true } => $"Ops.PushStruct(L, {value});",
            { TypeKind: TypeKind.Interface } when IsSequence(type) => $"Ops.PushSealed(L, ({value})?.GetEnumerator());",
            { IsSealed: true } or IArrayTypeSymbol => $"Ops.PushSealed(L, {value});",
            _ => $"Ops.PushObject(L, {value});",
        };
    }

    /// <summary>
    /// Decides whether an object can be destroyed while scripts still hold it, and so which tests
    /// the written code makes.
    /// </summary>
    public static bool IsEngineObject(ITypeSymbol type) => Inherits(type, "Kelmo.Engine.EngineObject");

    /// <summary>Script components are plain objects: after their end what they store can still be read.</summary>
    public static bool KeepsValues(ITypeSymbol type) => Inherits(type, "Kelmo.Engine.ScriptComponent");

    /// <summary>
    /// The type itself counts as its own ancestor, and null gives false. The ancestor is a full
    /// name without global::, and interfaces are not searched.
    /// </summary>
    public static bool Inherits(ITypeSymbol? type, string ancestor)
    {
        for (; type is not null; type = type.BaseType)
        {
            if (type.ToDisplayString() == ancestor)
                return true;
        }

        return false;
    }

    /// <summary>
    /// These are the types whose readers return a Vector4.
    /// </summary>
    public static bool IsVector(ITypeSymbol type) =>
        OwnName(type) is "Vector2" or "Vector3" or "Vector4" or "Quaternion" or "Colour";

    /// <summary>
    /// Only Nullable&lt;T&gt; counts: int? gives int, while string? gives null because it is the
    /// same type as string.
    /// </summary>
    static ITypeSymbol? ValueOfNullable(ITypeSymbol type) =>
        type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } nullable
            ? nullable.TypeArguments[0]
            : null;

    /// <summary>
    /// Only the two interfaces themselves count, not lists that implement them.
    /// IEnumerable&lt;int&gt; is recognised by its definition, as the constructed type has no
    /// special type.
    /// </summary>
    static bool IsSequence(ITypeSymbol type) =>
        type.OriginalDefinition.SpecialType is SpecialType.System_Collections_Generic_IEnumerable_T
            or SpecialType.System_Collections_IEnumerable;

    /// <summary>The name under which the runtime has operations of a type's own.</summary>
    static string? OwnName(ITypeSymbol type) => type.SpecialType switch
    {
        SpecialType.System_Boolean => "Boolean",
        SpecialType.System_String => "String",
        SpecialType.System_Double => "Number",
        SpecialType.System_IntPtr => "Pointer",
        >= SpecialType.System_Char and <= SpecialType.System_Single => type.Name,
        _ => type.ContainingNamespace?.ToDisplayString() switch
        {
            "System" when type.Name == "Type" => "Type",
            "System.Numerics" when type.Name is "Vector2" or "Vector3" or "Vector4" or "Quaternion" => type.Name,
            "Kelmo.Engine" when type.Name is "Colour" or "Ray" or "Bounds" or "Plane" => type.Name,
            "Kelmo.Lua" when type.Name is "LuaFunctionRef" => "LuaFunction",
            "Kelmo.Lua" when type.Name is "LuaTableRef" => "LuaTable",
            _ => null,
        },
    };
}
