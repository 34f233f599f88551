using System.Collections.Concurrent;

namespace Kelmo.Packer;

/// <summary>What looks wrong but may be meant.</summary>
internal static class Warnings
{
    static readonly ConcurrentDictionary<string, bool> Lines = new();

    public static IEnumerable<string> All => Lines.Keys.Order(StringComparer.Ordinal);

    public static void Add(SourceValue place, string message) => Lines[place.Error(message).Message] = true;
}
