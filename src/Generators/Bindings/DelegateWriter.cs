/*
 * Writes RegisterDelegates and then one adapter class for each delegate type. The position in the
 * list ties the two together: the registration at i makes an Adapter{i}, so both loops must run
 * over the same list in the same order. An adapter's Call pushes its arguments, runs the Lua
 * function and reads back at most one result.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>Writes the adapters that let Lua functions stand for delegates.</summary>
static class DelegateWriter
{
    public static void Write(List<INamedTypeSymbol> delegates, CodeWriter code)
    {
        code.Open("public static void RegisterDelegates()");
        for (var i = 0; i < delegates.Count; i++)
        {
            var type = Crossing.NameOf(delegates[i]);
            var invoke = delegates[i].DelegateInvokeMethod!;
            var parameters = string.Join(", ", invoke.Parameters.Select(Local));
            // The third argument is a delegate of the same type that does nothing and returns the
            // default value.
            var body = invoke.ReturnsVoid ? "{ }" : "default";
            code.Line("global::Kelmo.Lua.LuaDelegates.Register(");
            code.Line($"    typeof({type}),");
            code.Line($"    static (function, self, withSelf) => new Adapter{i}(function, self, withSelf),");
            code.Line($"    ({type})(static ({parameters}) => {body}));");
        }

        code.Close();
        for (var i = 0; i < delegates.Count; i++)
            WriteAdapter(delegates[i], $"Adapter{i}", code);
    }

    static void WriteAdapter(INamedTypeSymbol type, string name, CodeWriter code)
    {
        var invoke = type.DelegateInvokeMethod!;
        // No ref or out is written here, since Crossing.IsPossible refuses delegates that have
        // them.
        var parameters = string.Join(", ", invoke.Parameters.Select(parameter => $"{Crossing.NameOf(parameter.Type)} {Local(parameter)}"));
        code.Open($"sealed class {name} : global::Kelmo.Lua.LuaBoundDelegate");
        code.Line($"public {name}(global::Kelmo.Lua.LuaFunctionRef function, global::Kelmo.Lua.LuaTableRef self, bool withSelf)");
        code.Line($"    : base(function, self, withSelf) => Delegate = ({Crossing.NameOf(type)})Call;");
        code.Line("public override global::System.Delegate Delegate { get; }");
        code.Open($"{(invoke.ReturnsVoid ? "void" : Crossing.NameOf(invoke.ReturnType))} Call({parameters})");
        // The call is disposed when Call ends, after the result has been read, and also when Run
        // or the reading throws.
        code.Line("using var call = Begin();");
        // The pushes use the name L. Without parameters nothing needs the local, because Read goes
        // through call.L.
        if (invoke.Parameters.Length > 0)
            code.Line("var L = call.L;");
        foreach (var parameter in invoke.Parameters)
            code.Line(Push(parameter));
        code.Line($"Run(call, {(invoke.ReturnsVoid ? 0 : 1)});");
        if (!invoke.ReturnsVoid)
            code.Line($"return {Read(invoke.ReturnType)};");
        code.Close();
        code.Close();
    }

    /// <summary>Functions called by the host get enumerations as objects.</summary>
    static string Push(IParameterSymbol parameter) => parameter.Type.TypeKind == TypeKind.Enum
        ? $"Ops.PushEnumObject(L, {Local(parameter)});"
        : Crossing.Push(parameter.Type, Local(parameter));

    /// <summary>
    /// Crossing writes L, which a Call without parameters does not declare. So Ops.CheckInt32(L,
    /// call.First) becomes Ops.CheckInt32(call.L, call.First).
    /// </summary>
    static string Read(ITypeSymbol type) => type.SpecialType == SpecialType.System_Boolean
        ? "ReadBoolean(call)"
        : Crossing.Read(type, "call.First").Replace("(L, ", "(call.L, ");

    /// <summary>
    /// Names by position cannot clash with the locals L and call, or with C# keywords.
    /// </summary>
    static string Local(IParameterSymbol parameter) => $"a{parameter.Ordinal}";
}
