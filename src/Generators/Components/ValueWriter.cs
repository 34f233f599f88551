/*
 * Builds C# source text for reading, copying and comparing stored values. Each request returns an
 * expression; for types that need more than one call, such as lists, structs and marked classes,
 * it also appends a helper method, once per type, and returns a call to it. Helpers refer to each
 * other by name, and the dictionaries remember which exist. Because the helper text grows as
 * expressions are requested, Helpers must be read after the last request, and expressions and
 * helpers of one instance belong in the same generated class.
 */
using System.Text;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>Writes expressions that read or copy one value, and the helper methods that they call.</summary>
sealed class ValueWriter
{
    const string List = "global::System.Collections.Generic.List";

    /// <summary>
    /// Types read by a single call on the reader r. The keys double as the list of plain values:
    /// IsPlainValue looks here, so a new entry is also copied by assignment and compared through
    /// CopyMap.IsSame.
    /// </summary>
    static readonly Dictionary<string, string> Simple = new()
    {
        ["bool"] = "r.Bool()",
        ["int"] = "r.Int()",
        ["uint"] = "r.UInt()",
        ["long"] = "r.Long()",
        ["float"] = "r.Float()",
        ["double"] = "r.Double()",
        ["string"] = "r.Text()",
        ["byte"] = "(byte)r.Int()",
        ["short"] = "(short)r.Int()",
        ["ushort"] = "(ushort)r.Int()",
        ["global::System.Numerics.Vector2"] = "r.Vector2()",
        ["global::System.Numerics.Vector3"] = "r.Vector3()",
        ["global::System.Numerics.Vector4"] = "r.Vector4()",
        ["global::System.Numerics.Quaternion"] = "r.Quaternion()",
        [KnownTypes.Engine + "Colour"] = "r.Colour()",
        [KnownTypes.Engine + "Colour32"] = "(Colour32)r.Colour()",
        [KnownTypes.Engine + "Rect"] = "r.Rect()",
        [KnownTypes.Engine + "Bounds"] = "r.Bounds()",
    };

    /// <summary>Objects with a value's meaning: each holder gets its own.</summary>
    static readonly Dictionary<string, string> Own = new()
    {
        [KnownTypes.Engine + "AnimationCurve"] = "Curve",
        [KnownTypes.Engine + "Gradient"] = "Gradient",
        [KnownTypes.Engine + "RectOffset"] = "Offset",
    };

    /// <summary>
    /// Each maps a type's full name, or owner and field name for accessors, to the helper already
    /// written. The count before insertion numbers the next one, so the first reader is Read0;
    /// removing entries would make names collide.
    /// </summary>
    readonly Dictionary<string, string> readers = [];
    readonly Dictionary<string, string> copiers = [];
    readonly Dictionary<string, string> comparers = [];
    readonly Dictionary<string, string> accessors = [];
    readonly Dictionary<string, bool> answers = [];
    readonly StringBuilder helpers = new();

    public string Helpers => helpers.ToString();

    /// <summary>
    /// Lists and arrays depend on their item alone; other types must be reachable and be a plain
    /// value, an owned object, an engine object or a record with at least one storable member.
    /// Reading, copying and comparing do not ask this about the type they are given, only about the
    /// members inside it.
    /// </summary>
    public bool IsStorable(ITypeSymbol type)
    {
        var name = KnownTypes.Name(type);
        if (answers.TryGetValue(name, out var answer))
            return answer;

        // A class may hold others of its kind: while it is being asked about, the answer is yes.
        answers[name] = true;
        // For a marked class Node whose only stored field is another Node, the inner question
        // finds the provisional yes, so Node has one member and the final answer is yes. Without
        // that entry the question would recurse without end.
        return answers[name] = Item(type) is { } item
            ? IsStorable(item)
            : KnownTypes.IsReachable(Optional(type) ?? type)
                && (IsPlainValue(type) || Own.ContainsKey(name) || KnownTypes.IsEngineObject(type) || Members(type).Count > 0);
    }

    /// <summary>
    /// Yields an expression that can be both read and assigned, since an accessor returns a
    /// reference to the field. The owner must be the class that declares the field, not a derived
    /// one, because the runtime searches only the type of the accessor's first parameter.
    /// </summary>
    public string Access(StoredMember member, string target, ITypeSymbol owner)
    {
        // The @ lets a member named like a keyword, such as event, compile.
        if (!member.NeedsAccessor)
            return $"{target}.@{member.Symbol.Name}";
        var key = KnownTypes.Name(owner) + "." + member.Symbol.Name;
        // An accessor for a struct's field must take the struct by reference; for a class the
        // object itself is enough.
        var reference = owner.IsValueType ? "ref " : "";
        if (!accessors.TryGetValue(key, out var method))
        {
            accessors[key] = method = $"Field{accessors.Count}";
            helpers.Append($$"""

                    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "{{member.Symbol.Name}}")]
                    static extern ref {{KnownTypes.Name(member.Type)}} {{method}}({{reference}}{{KnownTypes.Name(owner)}} x);

                """);
        }

        return $"{method}({reference}{target})";
    }

    /// <summary>Fields that a stored record does not name keep what they are.</summary>
    public string ReadInto(StoredMember member, string owner, ITypeSymbol ownerType)
    {
        // The target is also offered as the present value, which matters for structs: a record
        // that names only one field leaves the others as they were. A property without a getter
        // cannot offer one and starts from a new value.
        var target = Access(member, owner, ownerType);
        return $"{target} = {Read(member.Type, member.CanBeRead ? target : null)}";
    }

    /// <summary>
    /// Cases run from the most specific to the general: only lists, arrays and records get past
    /// them all and need a helper.
    /// </summary>
    string Read(ITypeSymbol type, string? present = null)
    {
        var name = KnownTypes.Name(type);
        if (Simple.TryGetValue(name, out var simple))
            return simple;
        if (Own.TryGetValue(name, out var own))
            return own == "Offset" ? "r.RectOffset()" : $"r.{own}()";
        if (type.TypeKind == TypeKind.Enum)
            return $"r.Enum<{name}>()";
        if (KnownTypes.IsEngineObject(type))
            return $"r.Reference<{name}>()";
        // For int? this gives r.TakeNone() ? null : (int?)r.Int(); the cast gives both branches
        // one type.
        if (Optional(type) is { } optional)
            return $"r.TakeNone() ? null : ({name}){Read(optional)}";
        if (!readers.TryGetValue(name, out var method))
        {
            // The name is entered before the body is built, so a type that contains itself finds
            // its own reader and calls it instead of being written again without end. The body is
            // finished before anything is appended, so helpers written along the way stand ahead
            // of this one and not inside it.
            readers[name] = method = $"Read{readers.Count}";
            var body = Item(type) is { } item ? ReadItems(type, item) : ReadRecord(type);
            var start = TakesPresent(type) ? $", {name} x" : "";
            helpers.Append($"\n    static {name} {method}(ref ValueReader r{start})\n    {{\n{body}    }}\n");
        }

        // Inside a list there is no present value, so a struct item starts from new.
        return TakesPresent(type) ? $"{method}(ref r, {present ?? $"new {name}()"})" : $"{method}(ref r)";
    }

    /// <summary>Objects are made anew: nobody knows who else holds the present one.</summary>
    static bool TakesPresent(ITypeSymbol type) => type.IsValueType && Item(type) == null;

    public string Copy(ITypeSymbol type, string value)
    {
        var name = KnownTypes.Name(type);
        // Covers structs made up of plain members too, for which assignment already gives an
        // independent value.
        if (IsPlain(type))
            return value;
        if (Own.TryGetValue(name, out var own))
            return $"CopyMap.{own}({value})";
        if (KnownTypes.IsEngineObject(type))
            return $"map.Follow({value})";
        // Registered before the body for the same reason as in Read: Node holding a List of Node
        // gets Copy0, whose body calls Copy1, whose body calls Copy0.
        if (!copiers.TryGetValue(name, out var method))
        {
            copiers[name] = method = $"Copy{copiers.Count}";
            var body = Item(type) is { } item ? CopyItems(type, item) : CopyRecord(type);
            helpers.Append($"\n    static {name} {method}({name} a, CopyMap map)\n    {{\n{body}    }}\n");
        }

        return $"{method}({value}, map)";
    }

    /// <summary>
    /// Gives a bool expression. It follows the cases of Copy with one difference: a struct of plain
    /// members is not handed over whole but gets a helper that compares member by member.
    /// </summary>
    public string Compare(ITypeSymbol type, string original, string copy)
    {
        var name = KnownTypes.Name(type);
        if (IsPlainValue(type) || Own.ContainsKey(name))
            return $"CopyMap.IsSame({original}, {copy})";
        // A copied reference may rightly point to another object than its original, so the map
        // decides whether the two correspond.
        if (KnownTypes.IsEngineObject(type))
            return $"map.Leads({original}, {copy})";
        if (!comparers.TryGetValue(name, out var method))
        {
            comparers[name] = method = $"IsSame{comparers.Count}";
            var body = Item(type) is { } item ? CompareItems(type, item) : CompareRecord(type);
            helpers.Append($"\n    static bool {method}({name} a, {name} b, CopyMap map)\n    {{\n{body}    }}\n");
        }

        return $"{method}({original}, {copy}, map)";
    }

    static bool IsPlainValue(ITypeSymbol type) => Simple.ContainsKey(KnownTypes.Name(type))
        || type.TypeKind == TypeKind.Enum
        || Optional(type) is { } value && IsPlainValue(value);

    static ITypeSymbol? Optional(ITypeSymbol type) =>
        type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } optional
            ? optional.TypeArguments[0]
            : null;

    /// <summary>What an array or list holds.</summary>
    static ITypeSymbol? Item(ITypeSymbol type) => type switch
    {
        IArrayTypeSymbol { Rank: 1 } array => array.ElementType,
        INamedTypeSymbol { IsGenericType: true } list when KnownTypes.Name(list.ConstructedFrom) == List + "<T>" =>
            list.TypeArguments[0],
        _ => null,
    };

    /// <summary>Of structs and marked classes, those of their bases included.</summary>
    List<StoredMember> Members(ITypeSymbol type)
    {
        // Generic types are no records, which also rules out optional structs. A class needs the
        // mark on itself and a reachable constructor without parameters, because readers and
        // copiers write new T().
        var isRecord = type is INamedTypeSymbol { IsGenericType: false } named
            && (type.TypeKind == TypeKind.Struct || StoredMember.IsMarkedClass(type) && KnownTypes.CanCreate(named));
        var members = new List<StoredMember>();
        // Own members come first, then those of each base. The walk stops at object or
        // System.ValueType, which have a special type; bases need no mark of their own.
        for (var level = type; isRecord && level is { SpecialType: SpecialType.None }; level = level.BaseType)
            members.AddRange(StoredMember.Of(level).Where(member => IsStorable(member.Type)));
        return members;
    }

    /// <summary>Whether an assignment copies everything there is.</summary>
    bool IsPlain(ITypeSymbol type) =>
        IsPlainValue(type) || type.IsValueType && Members(type).All(member => IsPlain(member.Type));

    string ReadItems(ITypeSymbol type, ITypeSymbol item)
    {
        // The item's reader is requested while this text is being built, so a list of lists writes
        // the inner helper first.
        var name = KnownTypes.Name(item);
        var isArray = type is IArrayTypeSymbol;
        return $$"""
                    var x = new {{List}}<{{name}}>();
                    for (var left = r.List(); left > 0; left--)
                        x.Add({{Read(item)}});
                    return x{{(isArray ? ".ToArray()" : "")}};

            """;
    }

    string ReadRecord(ITypeSymbol type)
    {
        var members = Members(type);
        // Each stored name becomes a case of the generated switch. Access goes through the
        // declaring class, so private fields of a base are reached as well.
        var cases = members.Select(member =>
            $"                case \"{member.StoredName}\": {ReadInto(member, "x", member.Symbol.ContainingType)}; break;\n");
        var known = string.Join(", ", members.Select(static member => member.StoredName));
        // A struct arrives as the parameter x and is filled in place; a class may be stored as
        // none, and otherwise x is created here.
        var start = TakesPresent(type)
            ? ""
            : $"        if (r.TakeNone())\n            return null;\n        var x = new {KnownTypes.Name(type)}();\n";
        return $$"""
            {{start}}        for (var left = r.Record(); left > 0; left--)
                        switch (r.Field())
                        {
            {{string.Concat(cases)}}                default: r.SkipUnknown("{{known}}"); break;
                        }

                    return x;

            """;
    }

    /// <summary>
    /// The new list gets its capacity from the source, and null stays null. Items go through Copy,
    /// so lists nested in lists are not shared between original and copy.
    /// </summary>
    string CopyItems(ITypeSymbol type, ITypeSymbol item) => $$"""
                if (a == null)
                    return null;
                var b = new {{List}}<{{KnownTypes.Name(item)}}>({{(type is IArrayTypeSymbol ? "a.Length" : "a.Count")}});
                foreach (var one in a)
                    b.Add({{Copy(item, "one")}});
                return b{{(type is IArrayTypeSymbol ? ".ToArray()" : "")}};

        """;

    string CopyRecord(ITypeSymbol type)
    {
        // A struct starts as an assignment, so only members that assignment would share need a
        // line. A class starts from its constructor, so each stored member needs one, and whatever
        // is not stored keeps the constructor's value.
        var lines = Members(type).Where(member => !type.IsValueType || !IsPlain(member.Type)).Select(member =>
        {
            var owner = member.Symbol.ContainingType;
            return $"        {Access(member, "b", owner)} = {Copy(member.Type, Access(member, "a", owner))};\n";
        });
        var start = type.IsValueType
            ? "        var b = a;\n"
            : $"        if (a == null)\n            return null;\n        var b = new {KnownTypes.Name(type)}();\n";
        return $"{start}{string.Concat(lines)}        return b;\n";
    }

    /// <summary>
    /// Two nulls are the same and one null is not. Lengths are compared before items, so b[i] stays
    /// in range, and order matters.
    /// </summary>
    string CompareItems(ITypeSymbol type, ITypeSymbol item)
    {
        var length = type is IArrayTypeSymbol ? "Length" : "Count";
        return $$"""
                    if (a == null || b == null)
                        return a == b;
                    if (a.{{length}} != b.{{length}})
                        return false;
                    for (var i = 0; i < a.{{length}}; i++)
                        if (!{{Compare(item, "a[i]", "b[i]")}})
                            return false;
                    return true;

            """;
    }

    string CompareRecord(ITypeSymbol type)
    {
        // Each member adds one && term after return true, so a type without members gives a valid
        // method that returns true, and comparison stops at the first difference.
        var comparisons = Members(type).Select(member =>
        {
            var owner = member.Symbol.ContainingType;
            return $"\n            && {Compare(member.Type, Access(member, "a", owner), Access(member, "b", owner))}";
        });
        // Only classes can be null; for a struct the generated == would not compile without an
        // operator of its own.
        var start = type.IsValueType ? "" : "        if (a == null || b == null)\n            return a == b;\n";
        return $"{start}        return true{string.Concat(comparisons)};\n";
    }
}
