/*
 * Turns a value into Lua source text. Of chooses the form by runtime type, and Table calls Of
 * again for each value, so tables nest but must not contain themselves. Numbers use the invariant
 * culture, so 1.5 keeps its point.
 */
using System.Globalization;
using System.Text;

namespace Kelmo.Lua;

/// <summary>Writes values as a script would: texts, numbers, true and false, and tables of them by name.</summary>
public static class LuaText
{
    public static string Of(object? value) => value switch
    {
        string text => Quote(text),
        bool isTrue => isTrue ? "true" : "false",
        null => "nil",
        IEnumerable<KeyValuePair<string, object?>> table => Table(table),
        _ => string.Create(CultureInfo.InvariantCulture, $"{value}"),
    };

    static string Table(IEnumerable<KeyValuePair<string, object?>> table)
    {
        var text = new StringBuilder("{\n");
        // Indenting by replacing line breaks leaves nested texts intact, as Quote has already
        // turned theirs into \010. A name such as maxSpeed stays bare, while speed becomes
        // ["speed"].
        foreach (var (name, value) in table)
            text.Append("  ").Append(Key(name)).Append(" = ").Append(Of(value).Replace("\n", "\n  ")).Append(",\n");
        return text.Append('}').ToString();
    }

    /// <summary>The language's own words are all in small letters.</summary>
    static string Key(string name) => name.Any(static letter => char.IsAsciiLetterUpper(letter) || letter == '_')
        && name.All(static letter => char.IsAsciiLetterOrDigit(letter) || letter == '_') && !char.IsAsciiDigit(name[0])
            ? name : $"[{Quote(name)}]";

    static string Quote(string text)
    {
        var quoted = new StringBuilder("\"");
        foreach (var letter in text)
        {
            // Three digits keep a following digit apart: a line break before 1 gives \0101, while
            // \101 would read as e.
            if (letter is '"' or '\\' or < ' ' or '\u007f')
                quoted.Append(CultureInfo.InvariantCulture, $"\\{(int)letter:000}");
            else
                quoted.Append(letter);
        }

        return quoted.Append('"').ToString();
    }
}
