/*
 * Compares two descriptions of script classes, the expected and the registered, and yields one
 * line of text for each difference. Differences looks a class up by its path and hands the pair to
 * Compare, which joins the results for plain facts, functions, variables and delegates. Named
 * members are matched first, on the class itself and then along its bases; what remains is set
 * against the unnamed ones by description. The sequences are lazy, so the work is done while the
 * caller reads them.
 */
using System.Text.Json.Nodes;
using Kelmo.Lua;

namespace Kelmo.Tests;

/// <summary>
/// Tells what of a list the registered classes lack, and when they have more. Members that the list describes but does not name
/// are told apart by what they accept: numbers of arguments, reading and writing.
/// </summary>
sealed class SurfaceComparison(JsonArray registered, IEnumerable<LuaBinding> bindings)
{
    /// <summary>
    /// Two registered entries with the same path would make this throw, so paths have to be unique.
    /// </summary>
    readonly Dictionary<string, JsonNode> classes = registered.ToDictionary(entry => PathOf(entry!), entry => entry!);

    /// <summary>
    /// Bindings without a surface are taken for delegates. Their module is the path of the class
    /// that they are nested in, which is how CompareDelegates finds them.
    /// </summary>
    readonly ILookup<string, string> delegates =
        bindings.Where(binding => binding.Surface is null).ToLookup(binding => binding.Module, binding => binding.Name);

    public IEnumerable<string> Differences(JsonArray expected)
    {
        foreach (var entry in expected)
        {
            var path = PathOf(entry!);
            if (!classes.TryGetValue(path, out var actual))
            {
                // A class that is lacking gives its bare path and nothing about its members, so
                // one line stands for all of it.
                yield return path;
                continue;
            }

            foreach (var difference in Compare(path, entry!, actual))
                yield return $"{path} {difference}";
        }
    }

    IEnumerable<string> Compare(string path, JsonNode expected, JsonNode actual)
    {
        var functions = Members(expected, "functions").ToLookup(member => member["delegate"] is not null);
        return Facts(expected, actual)
            .Concat(CompareMembers("function", functions[false], actual, "functions", AcceptedCounts))
            .Concat(CompareMembers("variable", Members(expected, "variables"), actual, "variables", AccessOf))
            .Concat(CompareDelegates(path, functions[true]));
    }

    static IEnumerable<string> Facts(JsonNode expected, JsonNode actual)
    {
        foreach (var fact in (string[])["base", "constructor", "equality", "text"])
        {
            // A fact that is absent equals an empty one. The line names the expected value, not
            // the present one.
            if ((expected[fact]?.ToString() ?? "") != (actual[fact]?.ToString() ?? ""))
                yield return $"{fact} {expected[fact]}";
        }

        // Constants are only counted, and more of them than expected is no difference.
        if (expected["constants"]!.AsArray().Count > actual["constants"]!.AsArray().Count)
            yield return "constants";
        foreach (var list in (string[])["functions", "variables"])
        {
            var (wanted, present) = (Members(expected, list).Count(), Members(actual, list).Count());
            // Only a surplus is told here, such as "functions: 5 in place of 4". What is lacking
            // comes out of CompareMembers.
            if (present > wanted)
                yield return $"{list}: {present} in place of {wanted}";
        }
    }

    IEnumerable<string> CompareMembers(
        string kind, IEnumerable<JsonNode> expected, JsonNode actual, string list, Func<JsonNode, string> describe)
    {
        var present = Members(actual, list).ToDictionary(NameOf);
        var unnamed = new List<string>();
        foreach (var member in expected)
        {
            if (member["name"] is null)
                unnamed.Add(describe(member));
            else if ((present.Remove(NameOf(member), out var found) ? found : FindInherited(actual, list, NameOf(member))) is not { } known)
                yield return $"{kind} {NameOf(member)}";
            else if (describe(known) is not "" and var accepted && !Covers(accepted, describe(member)))
                yield return $"{kind} {NameOf(member)} {describe(member)}";
        }

        // ToList lets every exact match be made before the loop begins. Then each member left over
        // may use up one expectation without a description. With "(1)" and "" expected and members
        // of "(1)" and "(2)" present, the first takes "(1)", the second takes "", and nothing is
        // reported.
        foreach (var _ in present.Values.Where(member => !unnamed.Remove(describe(member))).ToList())
            unnamed.Remove("");
        foreach (var description in unnamed)
            yield return $"{kind} {description}";
    }

    IEnumerable<string> CompareDelegates(string path, IEnumerable<JsonNode> expected)
    {
        var present = delegates[path].ToHashSet();
        // A named delegate that is not there counts like an unnamed one. Those still present make
        // up for as many: three wanted and one left give two lines.
        var unnamed = expected.Count(member => member["name"] is null || !present.Remove(NameOf(member)));
        for (; unnamed > present.Count; unnamed--)
            yield return "delegate";
    }

    JsonNode? FindInherited(JsonNode actual, string list, string name)
    {
        // Goes up from base to base, so the nearest one that has the name wins. It ends at a base
        // that is not registered.
        while (FindBase(actual) is { } parent)
        {
            if (Members(parent, list).FirstOrDefault(member => NameOf(member) == name) is { } found)
                return found;
            actual = parent;
        }

        return null;
    }

    JsonNode? FindBase(JsonNode actual)
    {
        var name = actual["base"]?.ToString() ?? "";
        // The base is sought by class name alone, without its module. Leaving out the class itself
        // keeps one whose base bears its own name from being its own parent for ever.
        return classes.Values.FirstOrDefault(candidate => candidate["class"]!.ToString() == name && candidate != actual);
    }

    /// <summary>Empty for members written by hand, which say nothing about it.</summary>
    static string AcceptedCounts(JsonNode member) =>
        member["args"] is JsonArray counts ? $"({string.Join(", ", counts.Select(count => count!.ToString()))})" : "";

    /// <summary>
    /// The word static stands in both parts, so that Covers does not take a static member for one
    /// of an instance.
    /// </summary>
    static string AccessOf(JsonNode member)
    {
        var owner = (bool)member["static"]! ? "static " : "";
        return (bool)member["write"]! ? $"({owner}read, {owner}write)" : $"({owner}read)";
    }

    /// <summary>
    /// Every expected part must be among the accepted ones: "(0, 1, 2)" covers "(1, 2)", and
    /// "(read)" does not cover "(read, write)".
    /// </summary>
    static bool Covers(string accepted, string expected) =>
        expected.Trim('(', ')').Split(", ").All(accepted.Trim('(', ')').Split(", ").Contains);

    static IEnumerable<JsonNode> Members(JsonNode entry, string list) => entry[list]!.AsArray().Select(member => member!);

    static string NameOf(JsonNode member) => member["name"]!.ToString();

    /// <summary>
    /// A class without a module goes by its name alone, with no dot before it.
    /// </summary>
    static string PathOf(JsonNode entry) =>
        entry["module"]!.ToString() is var module and not "" ? $"{module}.{entry["class"]}" : entry["class"]!.ToString();
}
