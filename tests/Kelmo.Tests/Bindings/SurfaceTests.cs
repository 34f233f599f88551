/*
 * Sets the script surface of the running program against an embedded list of expectations, and the
 * differences against an embedded list of known ones. The test fails in both directions: for a
 * difference that is not known, and for a known line that no longer applies. Take and ClassOf do
 * the bookkeeping between the two lists. A second test compares a generated page of enumerations
 * with the one in the documents.
 */
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kelmo.Tests;

/// <summary>
/// What scripts can reach, compared with what they expect. Differences that are known stand in missing.txt: a line is a
/// class, or one member of it. Lines leave that list and never join it.
/// </summary>
public sealed class SurfaceTests
{
    [Fact]
    public void Scripts_find_what_they_expect()
    {
        var expected = JsonNode.Parse(Embedded("surface.json"))!.AsArray();
        var comparison = new SurfaceComparison(Registered(), DeclaredBindings.All);
        var differences = comparison.Differences(expected).Order(StringComparer.Ordinal).ToList();
        var known = Embedded("missing.txt").Split('\n', StringSplitOptions.RemoveEmptyEntries);

        // Equal lines can occur more than once, as "delegate" does for a class that lacks several,
        // so they are counted and not just remembered.
        var left = known.GroupBy(line => line).ToDictionary(line => line.Key, line => line.Count());
        // A line is excused by its own entry or by the bare name of its class. ToList makes Take
        // use up the entries now, before the leftovers are read below.
        var news = differences.Where(line => !Take(left, line) && !left.ContainsKey(ClassOf(line))).ToList();
        var classes = differences.Select(ClassOf).ToHashSet();
        // The bare name of a class stays valid while the class has some difference left, though no
        // line equals it.
        var gone = left.Where(line => line.Value > 0 && !classes.Contains(line.Key)).Select(line => line.Key).ToList();
        if (news.Count == 0 && gone.Count == 0)
            return;

        var file = Path.Combine(AppContext.BaseDirectory, "missing.txt");
        File.WriteAllLines(file, differences);
        Assert.Fail(
            $"New differences, to be mended; new members join their class in surface.json:\n  {string.Join("\n  ", news)}\n"
            + $"No differences any more, to be taken out of missing.txt:\n  {string.Join("\n  ", gone)}\n"
            + $"The whole list as it is now: {file}");
    }

    /// <summary>When this fails, <c>./run --enumerations docs/enumerations.md</c> writes the page anew.</summary>
    [Fact]
    public void The_page_of_numbers_says_what_the_declarations_say() => Assert.Equal(
        ScriptEnumerations.Page(), File.ReadAllText(Path.Combine(FirstGame.Documents, "enumerations.md")));

    static bool Take(Dictionary<string, int> lines, string line)
    {
        // A used entry stays in the dictionary with a count of zero, so ContainsKey still finds
        // its class.
        if (!lines.TryGetValue(line, out var count) || count == 0)
            return false;
        lines[line] = count - 1;
        return true;
    }

    /// <summary>
    /// The path holds no space, so "Engine.Foo function Bar" gives "Engine.Foo".
    /// </summary>
    static string ClassOf(string line) => line.Split(' ')[0];

    static JsonArray Registered()
    {
        var file = Path.GetTempFileName();
        try
        {
            ScriptSurface.Write(file);
            return JsonNode.Parse(File.ReadAllText(file))!.AsArray();
        }
        finally
        {
            File.Delete(file);
        }
    }

    static string Embedded(string name)
    {
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream(name)!;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
