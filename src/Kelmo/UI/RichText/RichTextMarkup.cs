namespace Kelmo;

/// <summary>
/// Reads texts such as <c>&lt;text⏎size=20 txt="a b"/&gt;</c>: a name, a line break, then attributes. What stands
/// between tags, or is cut off, does not count.
/// </summary>
public static class RichTextMarkup
{
    const string TagEnd = "/>";

    public static void ReadTags(string markup, Action<string, IReadOnlyDictionary<string, string>> handler)
    {
        for (var place = 0; ;)
        {
            var start = markup.IndexOf('<', place);
            var end = start < 0 ? -1 : markup.IndexOf(TagEnd, start, StringComparison.Ordinal);
            if (end < 0)
                return;
            var body = markup[(start + 1)..end];
            var nameEnd = body.IndexOf('\n');
            if (nameEnd < 0)
                handler(body, ReadAttributes(""));
            else
                handler(body[..nameEnd], ReadAttributes(body[(nameEnd + 1)..]));
            place = end + TagEnd.Length;
        }
    }

    /// <summary>Of two with one name the later one counts; one without a value is left out.</summary>
    static Dictionary<string, string> ReadAttributes(string text)
    {
        var attributes = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var piece in SplitQuoted(text, ' '))
            if (SplitQuoted(piece, '=') is [var name, var value, ..])
                attributes[name.Trim()] = Unquote(value.Trim());
        return attributes;
    }

    static string Unquote(string value) => value.StartsWith('"') && value.EndsWith('"') ? value.Trim('"') : value;

    /// <summary>Splits outside quotes. A quote behind a backslash is a character like others.</summary>
    internal static List<string> SplitQuoted(string text, char separator)
    {
        var pieces = new List<string>();
        var (start, isQuoted) = (0, false);
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] == '"' && (i == 0 || text[i - 1] != '\\'))
                isQuoted = !isQuoted;
            if (text[i] != separator || isQuoted)
                continue;
            pieces.Add(text[start..i]);
            start = i + 1;
        }

        if (start < text.Length)
            pieces.Add(text[start..]);
        return pieces;
    }
}
