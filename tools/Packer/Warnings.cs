using System.Collections.Concurrent;

namespace Kelmo.Packer;

/// <summary>What looks wrong but may be meant.</summary>
internal static class Warnings
{
    /// <summary>Each line with the file that it is about.</summary>
    static readonly ConcurrentDictionary<string, string> Lines = new();

    public static IEnumerable<string> All => Lines.Keys.Order(StringComparer.Ordinal);

    public static Dictionary<string, string> Files => new(Lines);

    public static void Add(SourceValue place, string message) => Lines[place.Error(message).Message] = place.File;

    /// <summary>What the last run said about files that are as they were.</summary>
    public static void Repeat(Dictionary<string, string> earlier, Dictionary<string, string> unchanged)
    {
        foreach (var (line, file) in earlier)
            if (unchanged.ContainsKey(file))
                Lines[line] = file;
    }
}
