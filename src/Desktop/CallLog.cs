using System.Globalization;
using System.Text.Json;

namespace Kelmo.Desktop;

/// <summary>One line a call: the method and its arguments as JSON. Any thread.</summary>
internal sealed class CallLog(string path) : IDisposable
{
    const int LongestText = 200;

    readonly StreamWriter file = new(path) { AutoFlush = true };
    bool isClosed;

    public void Write(string method, ReadOnlySpan<object?> arguments)
    {
        var words = new List<string> { method };
        foreach (var argument in arguments)
            words.Add(argument is string text
                ? JsonSerializer.Serialize(text.Length > LongestText ? text[..LongestText] : text)
                : Convert.ToString(argument, CultureInfo.InvariantCulture) ?? "null");
        lock (file)
        {
            // Other threads may still ask while the program ends.
            if (!isClosed)
                file.WriteLine(string.Join(' ', words));
        }
    }

    public void Dispose()
    {
        lock (file)
        {
            isClosed = true;
            file.Dispose();
        }
    }
}
