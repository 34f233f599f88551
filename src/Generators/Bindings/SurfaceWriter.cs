/*
 * Describes a bound class to script tooling as one JSON object, returned as a quoted C# literal
 * that can be pasted into generated source. Functions come from two places, the grouped overload
 * forms and the bound entries, and both end up in the same list. The name Equal is held back from
 * that list and reported through the equality flag instead.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis.CSharp;

namespace Kelmo.Generators;

/// <summary>Writes what scripts see of a class as JSON, in a string literal.</summary>
static class SurfaceWriter
{
    /// <summary>Listed as a property of the class, not as one of its functions.</summary>
    const string Equality = "Equal";

    public static string Write(BoundClass bound, string? baseName)
    {
        // An entry has no forms to count, so its args are null, the same mark that a function with
        // a tail gets, and it is listed as static.
        var functions = bound.Functions
            .Where(function => function.Key != Equality)
            .Select(function => Function(function.Key, function.Value))
            .Concat(bound.Entries
                .Where(entry => entry.Name != Equality)
                .Select(entry => $"{{\"name\":\"{entry.Name}\",\"args\":null,\"static\":true}}"));
        var variables = bound.Variables.Select(variable =>
            $"{{\"name\":\"{variable.Name}\",\"write\":{Flag(variable.CanWrite)},\"static\":{Flag(variable.IsStatic)}}}");
        var json = new StringBuilder("{")
            .Append($"\"module\":\"{bound.Module}\",\"class\":\"{bound.Name}\",\"base\":{Base(baseName)},")
            .Append($"\"functions\":[{string.Join(",", functions)}],\"variables\":[{string.Join(",", variables)}],")
            .Append($"\"constants\":[{string.Join(",", bound.Constants.Select(constant => $"\"{constant.Name}\""))}],")
            .Append($"\"constructor\":{Flag(bound.HasNew)},\"equality\":{Flag(HasEquality(bound))},")
            .Append($"\"text\":{Flag(!bound.IsLibrary)}}}");
        // FormatLiteral adds the outer quotes and escapes those of the JSON, so the result is
        // source text and not the JSON itself.
        return SymbolDisplay.FormatLiteral(json.ToString(), quote: true);
    }

    static string Function(string name, List<Form> forms)
    {
        // Overloads may share a length, so each is listed once, ascending. A method on an object
        // with one required and two optional parameters gives [2,3,4], since Count includes the
        // object. One form with a tail has no upper limit, which turns the whole list into null.
        var lengths = forms.Select(form => form.Count).Distinct().OrderBy(count => count);
        var counts = forms.Any(form => form.HasTail) ? "null" : $"[{string.Join(",", lengths)}]";
        return $"{{\"name\":\"{name}\",\"args\":{counts},\"static\":{Flag(forms.All(form => !form.HasSelf))}}}";
    }

    /// <summary>
    /// Engine objects can be compared without declaring anything; other classes need a function or
    /// an entry named Equal.
    /// </summary>
    static bool HasEquality(BoundClass bound) => Crossing.IsEngineObject(bound.Type)
        || bound.Functions.Any(function => function.Key == Equality)
        || bound.Entries.Exists(entry => entry.Name == Equality);

    static string Base(string? name) => name is null ? "null" : $"\"{name}\"";

    static string Flag(bool value) => value ? "true" : "false";
}
