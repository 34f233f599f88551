namespace Kelmo;

/// <summary>
/// What the program was started with: pairs as in "--launch=village --guest=1". Between two pairs anything may stand;
/// a pair without a value ends the reading.
/// </summary>
public static class LaunchArguments
{
    const string PairMarker = "--";
    const char PairSeparator = ' ';
    const char ValueSeparator = '=';

    static readonly Dictionary<string, string> Values = new(StringComparer.Ordinal);

    static LaunchArguments() => Parse(Environment.CommandLine);

    /// <summary>Replaces the pairs of the last text, unless this one has none. True when all could be read.</summary>
    public static bool Parse(string text)
    {
        var start = text.IndexOf(PairMarker, StringComparison.Ordinal);
        if (start < 0)
            return false;
        var pairs = new List<string>();
        for (int end; start >= 0; start = end < 0 ? -1 : text.IndexOf(PairMarker, end + 1, StringComparison.Ordinal))
        {
            end = text.IndexOf(PairSeparator, start + 1);
            pairs.Add(text[start..(end < 0 ? text.Length : end)]);
        }

        return Take(pairs);
    }

    /// <summary>The same for pairs that are told apart already: their values may hold anything.</summary>
    public static bool Take(IEnumerable<string> pairs)
    {
        Values.Clear();
        foreach (var pair in pairs)
        {
            var middle = pair.IndexOf(ValueSeparator);
            if (middle < 0)
                return false;
            Values[pair[PairMarker.Length..middle]] = pair[(middle + 1)..];
        }

        return true;
    }

    /// <summary>Empty for a key that was not given.</summary>
    public static string Get(string key) => Values.GetValueOrDefault(key, "");
}
