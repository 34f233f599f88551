/*
 * Builds a Markdown table of the enumerations in DeclaredBindings, one row for each type, with the
 * places that use it and its numbers. Rows are sorted by their first place in ordinal order, so
 * the culture does not change the page.
 */
using System.Globalization;
using System.Text;

namespace Kelmo;

/// <summary>The page that tells authors which numbers scripts write.</summary>
public static class ScriptEnumerations
{
    const int MostPlaces = 3;

    const string Head = """
        # What numbers mean

        Scripts write and read enumerations as numbers. `./run --enumerations docs/enumerations.md` writes this page.

        | In | |
        |---|---|

        """;

    public static string Page()
    {
        var page = new StringBuilder(Head);
        foreach (var uses in DeclaredBindings.Enumerations.GroupBy(static use => use.Type)
            .OrderBy(static uses => uses.First().Place, StringComparer.Ordinal))
        {
            string[] places = [.. uses.Select(static use => use.Place)];
            page.Append("| ").AppendJoin(", ", places.Take(MostPlaces).Select(static place => $"`{place}`"));
            // With five places the row shows the first three and then the dots; with three it
            // shows them all and no dots.
            page.Append(places.Length > MostPlaces ? " ... | " : " | ").AppendJoin(", ", NumbersOf(uses.Key)).Append(" |\n");
        }

        return page.ToString();
    }

    static IEnumerable<string> NumbersOf(Type type) => Enum.GetNames(type).Select(name =>
        string.Create(CultureInfo.InvariantCulture, $"{Convert.ToInt64(Enum.Parse(type, name))} {name}"));
}
