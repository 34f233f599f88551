using System.Globalization;
using System.Text;

namespace Kelmo;

/// <summary>
/// Fills formats, into which a line of chat may have got: numbers are no longer than any reader follows, and texts end
/// somewhere.
/// </summary>
internal sealed class LogFormatter : IFormatProvider, ICustomFormatter
{
    const int MostCharacters = 1 << 22;
    const string Cut = " ...";

    static readonly LogFormatter Instance = new();

    public static string Expand(string format, object?[] arguments) =>
        Build(text => text.AppendFormat(Instance, format, arguments));

    public static string Build(Action<StringBuilder> write)
    {
        var text = new StringBuilder(0, MostCharacters);
        try
        {
            write(text);
        }
        catch (ArgumentOutOfRangeException)
        {
            return string.Concat(text.ToString(), Cut);
        }

        return text.ToString();
    }

    public object? GetFormat(Type? type) =>
        type == typeof(ICustomFormatter) ? this : CultureInfo.InvariantCulture.GetFormat(type!);

    public string Format(string? format, object? argument, IFormatProvider? provider)
    {
        if (format is { Length: > 3 } && IsNumberFormat(format))
            format = format[..3];
        return argument is IFormattable value
            ? value.ToString(format, CultureInfo.InvariantCulture)
            : argument?.ToString() ?? "";
    }

    /// <summary>A letter and how many digits there shall be.</summary>
    static bool IsNumberFormat(string format) =>
        char.IsAsciiLetter(format[0]) && format.AsSpan(1).IndexOfAnyExceptInRange('0', '9') < 0;
}
