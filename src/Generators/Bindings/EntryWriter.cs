/*
 * Writes the C# text of static functions that take the Lua state and return the number of results
 * they pushed. WriteFunction and WriteConstructor choose among forms: WriteChoice writes one if
 * for each form, WriteCall the way through it, and WriteNoMatch the error behind them all.
 * WriteVariable writes get, set and read functions, or the versions for events and indexers. Slots
 * count from 1, and slot 1 holds the object when a form has one. Locals such as self, count and
 * result are shared by name between the methods that write them.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>Writes the functions that scripts call: straight code from the stack to the member and back.</summary>
sealed class EntryWriter(BoundClass owner, CodeWriter code)
{
    readonly string type = Crossing.NameOf(owner.Type);

    bool IsStruct => owner.Type.IsValueType;

    /// <summary>The engine's comparison finds destroyed objects too.</summary>
    string Missing => Crossing.KeepsValues(owner.Type) ? "self is null" : "self == null";

    /// <summary>
    /// The forms must not be empty, and the first one decides for all whether errors are passed on.
    /// </summary>
    public void WriteFunction(string entry, string name, List<Form> forms)
    {
        if (forms[0].Options.PassesErrors)
        {
            // The function under the entry's name only hands a pointer to the inner one to
            // Ops.PassErrors; the real body then goes under the inner name.
            code.Line($"static int {entry}(nint L) => Ops.PassErrors(L, &inner_{name});");
            entry = $"inner_{name}";
        }

        code.Open($"static int {entry}(nint L)");
        // A single form with a tail is called without a look at the count, so the checks of its
        // arguments report what is missing.
        if (forms.Count == 1 && forms[0].HasTail)
        {
            WriteCall(forms[0]);
        }
        else
        {
            WriteChoice(forms);
            WriteNoMatch(name, forms);
        }

        code.Close();
    }

    /// <summary>
    /// Unless IsZeroNew is set, there must be a constructor, because WriteNoMatch looks at the
    /// first form.
    /// </summary>
    public void WriteConstructor()
    {
        if (owner.IsZeroNew)
        {
            code.Open("static int New(nint L)");
            WriteZero();
            code.Close();
            return;
        }

        code.Open("static int New(nint L)");
        // A struct made without arguments is its default value. Its constructor without parameters
        // is therefore left out of the choice below, where it could not be reached.
        if (IsStruct)
        {
            code.Open($"if (Ops.Count(L) == 0)");
            WriteZero();
            code.Close();
        }

        WriteChoice(owner.Constructors.Where(form => !IsStruct || form.Method.Parameters.Length > 0).ToList());
        WriteNoMatch("New", owner.Constructors);
        code.Close();
    }

    /// <summary>
    /// The indexer must not reach WriteAccessors, since C# cannot read it as a member called Item.
    /// </summary>
    public void WriteVariable(BoundVariable variable)
    {
        if (variable.IsEvent)
            WriteEvent(variable);
        else if (variable.IsIndexer)
            WriteIndexer();
        else
            WriteAccessors(variable);
    }

    void WriteZero()
    {
        code.Line($"Ops.PushStruct<{type}>(L, default);");
        code.Line("return 1;");
    }

    /// <summary>
    /// Declares count, which WriteNoMatch uses afterwards. Forms of fixed length come first, so an
    /// exact count wins over a tail.
    /// </summary>
    void WriteChoice(List<Form> forms)
    {
        code.Line($"var count = Ops.Count(L);");
        foreach (var group in forms.Where(form => !form.HasTail).GroupBy(form => form.Count).OrderBy(group => group.Key))
        {
            var sameLength = group.ToList();
            // Only slots from the first difference on are tested. For (int, string) and (int,
            // bool) that is slot 2, giving count == 2 && Match.IsString(L, 2) for the first. A
            // wrong value in slot 1 is then found when it is read.
            var first = FirstDifference(sameLength);
            foreach (var form in sameLength.OrderBy(form => TakesAnything(form, first)))
            {
                var tests = Enumerable.Range(first, form.Count - first + 1).Select(slot => TestOf(form, slot));
                // Slots where any value passes have a null test, which OfType drops.
                code.Open($"if ({string.Join(" && ", tests.Prepend($"count == {form.Count}").OfType<string>())})");
                WriteCall(form);
                code.Close();
            }
        }

        var tailed = forms.Where(form => form.HasTail).ToList();
        foreach (var form in tailed)
        {
            // A single form with a tail needs only enough arguments. Several are told apart by all
            // the slots before their tails.
            var tests = tailed.Count == 1 ? [] : Enumerable.Range(1, form.Count).Select(slot => TestOf(form, slot));
            code.Open($"if ({string.Join(" && ", tests.Prepend($"count >= {form.Count}").OfType<string>())})");
            WriteCall(form);
            code.Close();
        }
    }

    /// <summary>The error says how many arguments would do, unless only their kinds are wrong.</summary>
    void WriteNoMatch(string name, List<Form> forms)
    {
        // Null when no form has a tail. Otherwise counts from the shortest tail upwards are
        // covered by it and not listed.
        var tail = forms.Where(form => form.HasTail).Select(form => (int?)form.Count).Min();
        var counts = forms.Select(form => form.Count).Concat(name == "New" && IsStruct ? [0] : [])
            .Where(count => tail is null || count < tail).Distinct().OrderBy(count => count).Select(count => $"{count}").ToList();
        // With a form of one argument and a tail from two, fits is "1 or >= 2" and the message "1
        // or 2 or more". Counts 1, 2 and 3 without a tail give "1, 2 or 3".
        var fits = string.Join(" or ", tail is null ? counts : [.. counts, $">= {tail}"]);
        var last = tail is null ? counts.Last() : $"{tail} or more";
        var others = string.Join(", ", counts.Where(count => count != last));
        var text = others.Length > 0 ? $"{others} or {last}" : last;
        var hasObject = forms[0].HasSelf ? "true" : "false";
        code.Line($"throw Ops.NoMatch(L, \"{owner.Name}.{name}\", count is {fits} ? null : \"{text}\", {hasObject});");
    }

    /// <summary>Such a form would hide those behind it, so it comes last.</summary>
    static bool TakesAnything(Form form, int first) =>
        Enumerable.Range(first, form.Count - first + 1).Any(slot => form.At(slot).Type.SpecialType == SpecialType.System_Object);

    /// <summary>Where the types of the arguments begin to matter; behind the last one when a single form is left.</summary>
    public static int FirstDifference(List<Form> forms)
    {
        // The forms must be of equal length. With Exact all slots behind the object are tested,
        // even for a single form.
        if (forms[0].Options.Exact)
            return forms[0].HasSelf ? 2 : 1;
        for (var slot = 1; slot <= forms[0].Count; slot++)
        {
            var (type, isOut) = forms[0].At(slot);
            if (forms.Any(form => form.At(slot).IsOut != isOut || !SymbolEqualityComparer.Default.Equals(form.At(slot).Type, type)))
                return slot;
        }

        return forms[0].Count + 1;
    }

    /// <summary>
    /// For an out parameter the script passes a placeholder, which keeps forms with and without it
    /// apart.
    /// </summary>
    static string? TestOf(Form form, int slot)
    {
        var (at, isOut) = form.At(slot);
        return isOut
            ? $"Match.IsPlaceholder(L, {slot})"
            : Crossing.Test(at, slot.ToString(), form.Options.Numbers);
    }

    /// <summary>
    /// The order of the written lines is the order in which errors show: a wrong argument is
    /// reported before a missing object.
    /// </summary>
    void WriteCall(Form form)
    {
        if (form.HasSelf)
            WriteSelf(form);
        var slot = form.HasSelf ? 2 : 1;
        // Slots follow Arguments while the call follows Parameters. The locals are named by
        // ordinal, so the two orders may differ.
        foreach (var argument in form.Arguments)
            WriteArgument(argument, slot++);
        // Structs cannot be missing, extension methods have their test in WriteSelf, and Equals
        // accepts a missing object.
        if (form.HasSelf && !form.IsExtension && !IsStruct && !IsEquals(form))
            code.Line($"if ({Missing}) throw Ops.MissingSelf<{type}>();");

        var call = CallOf(form);
        var results = 0;
        // Roslyn gives constructors the return type void, which would lose the new object.
        var returnType = form.Method.MethodKind == MethodKind.Constructor ? owner.Type : form.Method.ReturnType;
        if (returnType.SpecialType == SpecialType.System_Void)
        {
            code.Line($"{call};");
        }
        else
        {
            code.Line($"var result = {call};");
            results = PushResult(returnType, form.Options.Uncounted);
        }

        // Out and ref values follow the result: bool TryGet(string key, out int value) returns 2.
        // With NilOnFalse a false result pushes nil instead, so the number stays the same; the
        // method must then return bool.
        foreach (var parameter in form.Parameters.Where(parameter => parameter.RefKind is RefKind.Out or RefKind.Ref))
        {
            var push = Crossing.Push(parameter.Type, Local(parameter));
            code.Line(form.Options.NilOnFalse ? $"if (result) {push} else Ops.PushNil(L);" : push);
            results++;
        }

        // The self of a struct is a copy, so changes made by the method would be lost. Methods
        // marked readonly cannot change it.
        if (IsStruct && form.HasSelf && !form.Method.IsReadOnly && !form.IsExtension)
            code.Line($"Ops.WriteBack(L, 1, self);");
        code.Line($"return {results};");
    }

    void WriteSelf(Form form)
    {
        if (IsStruct)
        {
            code.Line($"var self = Ops.CheckStruct<{type}>(L, 1);");
            return;
        }

        // The cast is tried first, and CheckObject runs only when it gives null. The ?? does not
        // use the engine's comparison, so a destroyed object gets through here and is found by the
        // test for a missing one.
        code.Line($"var self = Ops.ToObject(L, 1) as {type} ?? Ops.CheckObject<{type}>(L, 1);");
        if (form.IsExtension && Crossing.IsEngineObject(owner.Type))
            code.Line($"if ({Missing}) throw Ops.MissingSelf<{type}>();");
    }

    /// <summary>
    /// An out parameter only declares its local; its slot is passed over but still counted by the
    /// caller. A params parameter takes everything from its slot on.
    /// </summary>
    void WriteArgument(IParameterSymbol parameter, int slot)
    {
        var local = Local(parameter);
        if (parameter.RefKind == RefKind.Out)
            code.Line($"{Crossing.NameOf(parameter.Type)} {local};");
        else if (parameter.IsParams)
            code.Line($"var {local} = Ops.CheckTail<{Crossing.NameOf(Form.ElementOf(parameter))}>(L, {slot});");
        else
            code.Line($"var {local} = {Crossing.Read(parameter.Type, slot.ToString())};");
    }

    string CallOf(Form form)
    {
        var arguments = form.Parameters.Select(parameter => parameter.RefKind switch
        {
            RefKind.Out => $"out {Local(parameter)}",
            RefKind.Ref => $"ref {Local(parameter)}",
            _ => Local(parameter),
        });
        // The holder may be an included class of extension methods or a base, not only the bound
        // type.
        var holder = Crossing.NameOf(form.Method.ContainingType);
        if (form.Method.MethodKind == MethodKind.Constructor)
            return $"new {type}({string.Join(", ", arguments)})";
        // Called as a static method, it needs no using, and an instance method of the same name
        // cannot take its place.
        if (form.IsExtension)
            return $"{holder}.{Escaped(form.Method)}({string.Join(", ", arguments.Prepend("self"))})";
        if (!IsStruct && IsEquals(form))
            return $"object.Equals(self, {arguments.Single()})";
        return $"{(form.HasSelf ? "self" : HolderOf(form.Method, holder))}.{Escaped(form.Method)}({string.Join(", ", arguments)})";
    }

    /// <summary>
    /// An instance member gets here only when the class is shown as static, and is then reached
    /// through its one object.
    /// </summary>
    static string HolderOf(ISymbol member, string type) => member.IsStatic ? type : $"{type}.Current";

    /// <summary>Two missing objects are equal too, so a class's Equals is asked about them.</summary>
    static bool IsEquals(Form form) => form.Method is { Name: "Equals", IsStatic: false, Parameters.Length: 1 };

    /// <summary>
    /// Returns how many values the written line pushes: 2 for an array with its count, otherwise 1.
    /// It expects a local called result.
    /// </summary>
    int PushResult(ITypeSymbol returnType, bool isUncounted)
    {
        if (returnType is IArrayTypeSymbol && !isUncounted)
        {
            code.Line($"Ops.PushArrayAndCount(L, result);");
            return 2;
        }

        code.Line(Crossing.Push(returnType, "result"));
        return 1;
    }

    /// <summary>
    /// The name self in the member's text is declared by the type test of each function, so that
    /// test must be written before the member is used.
    /// </summary>
    void WriteAccessors(BoundVariable variable)
    {
        var member = $"{(variable.IsStatic ? HolderOf(variable.Symbol, type) : "self")}.{Escaped(variable.Symbol)}";
        if (variable.CanRead)
        {
            code.Open($"static int get_{variable.Name}(nint L)");
            if (!variable.IsStatic)
                WriteAccessorSelf();
            code.Line(Crossing.Push(variable.Type, member));
            code.Line("return 1;");
            code.Close();
        }

        if (variable.HasReader)
        {
            // The third value is returned when the target is of another type or no longer lives. A
            // float Speed on an engine object gives target is T self && self != null ?
            // (double)self.@Speed : double.NaN.
            var (kind, value, none) = variable.Type switch
            {
                { TypeKind: TypeKind.Enum } => ("double", $"(double)(long){member}", "double.NaN"),
                var known when Crossing.IsVector(known) => ("global::System.Numerics.Vector4", $"Vector.Of({member})", "Vector.None"),
                _ => ("double", $"(double){member}", "double.NaN"),
            };
            code.Line($"static {kind} read_{variable.Name}(object target) =>");
            code.Line($"    target is {type} self{LiveTest(" && self != null")} ? {value} : {none};");
        }

        if (!variable.CanWrite)
            return;
        code.Open($"static int set_{variable.Name}(nint L)");
        // The value is read before the object is tested, so a wrong value is reported first.
        code.Line($"var value = {Crossing.Read(variable.Type, "2")};");
        if (!variable.IsStatic)
            WriteAccessorSelf();
        code.Line($"{member} = value;");
        // The pattern unboxed the struct into a copy, and only this puts the changed copy back.
        if (IsStruct && !variable.IsStatic)
            code.Line($"Ops.WriteBack(L, 1, self);");
        code.Line("return 0;");
        code.Close();
    }

    /// <summary>
    /// The written if always throws when the pattern fails, so C# lets the lines after it use self.
    /// </summary>
    void WriteAccessorSelf() =>
        code.Line($"if (Ops.ToObject(L, 1) is not {type} self{LiveTest(" || self == null")}) throw Ops.BadSelf<{type}>(L);");

    /// <summary>Only engine objects without values of their own are asked whether they still live.</summary>
    string LiveTest(string test) =>
        !IsStruct && Crossing.IsEngineObject(owner.Type) && !Crossing.KeepsValues(owner.Type) ? test : "";

    /// <summary>
    /// Reading gives an object that stands for the event. Setting takes a change made from it and
    /// adds or removes the handler; any other operation does nothing. The change is checked before
    /// the object.
    /// </summary>
    void WriteEvent(BoundVariable variable)
    {
        var handler = Crossing.NameOf(variable.Type);
        var target = variable.IsStatic ? HolderOf(variable.Symbol, type) : "self";
        code.Open($"static int get_{variable.Name}(nint L)");
        code.Line($"Ops.PushSealed(L, new global::Kelmo.Lua.LuaEventObject(typeof({handler})));");
        code.Line("return 1;");
        code.Close();
        code.Open($"static int set_{variable.Name}(nint L)");
        code.Line($"var change = Ops.CheckEvent(L, 2, \"{variable.Name}\");");
        if (!variable.IsStatic)
            WriteAccessorSelf();
        code.Line($"if (change.Operation == global::Kelmo.Lua.LuaEventOp.Add) {target}.{Escaped(variable.Symbol)} += ({handler})change.Handler;");
        code.Line($"if (change.Operation == global::Kelmo.Lua.LuaEventOp.Sub) {target}.{Escaped(variable.Symbol)} -= ({handler})change.Handler;");
        code.Line("return 0;");
        code.Close();
    }

    /// <summary>Elements are read and written by the functions that do the same by name.</summary>
    void WriteIndexer()
    {
        // GetItem can be named without a test, because BoundClass drops an indexer that has no
        // such function. Both must be written under the entry names call_GetItem and call_SetItem.
        var setter = owner.Functions.Any(function => function.Key == "SetItem") ? "&call_SetItem" : "null";
        code.Open("static int get_Item(nint L)");
        code.Line($"Ops.PushIndexer(L, &call_GetItem, {setter});");
        code.Line("return 1;");
        code.Close();
    }

    /// <summary>
    /// Names by ordinal cannot clash with self, count, result or L in the written code.
    /// </summary>
    static string Local(IParameterSymbol parameter) => $"a{parameter.Ordinal}";

    /// <summary>
    /// The @ lets a member named like a C# keyword be called and changes nothing for other names.
    /// </summary>
    static string Escaped(ISymbol symbol) => $"@{symbol.Name}";
}
