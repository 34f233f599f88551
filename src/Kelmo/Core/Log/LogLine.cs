using System.Globalization;

namespace Kelmo;

/// <summary>How a line of a log file begins.</summary>
internal static class LogLine
{
    static readonly string[] LevelNames = ["CRITICAL", "ERROR", "MAINTENANCE", "WARNING", "INFO", "DEBUG", "COUNT"];

    public static string DateOf(DateTime time) => time.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public static string Compose(string date, int level, string? message)
    {
        var name = LevelNames[(uint)level < (uint)LevelNames.Length ? level : (int)LogLevel.LL_INFO];
        return string.Create(CultureInfo.InvariantCulture, $"{date} {DateTime.Now:HH:mm:ss.fff} {name} {message}");
    }

    /// <summary>Without arguments a text is taken as it is, braces included.</summary>
    public static string? Expand(string? format, object?[] arguments) =>
        arguments.Length == 0 ? format : LogFormatter.Expand(format!, arguments);
}
