/*
 * Holds keyword names without duplicates and raises Version when they change, so a reader can
 * compare numbers instead of lists.
 */
namespace Kelmo.Engine;

/// <summary>Keywords that are on. Small, ordered by when they were switched on.</summary>
internal sealed class Keywords
{
    readonly List<string> names = [];

    public int Version { get; private set; }

    public string[] ToArray() => [.. names];

    public bool Has(string name) => names.Contains(name);

    public void Enable(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        if (names.Contains(name))
            return;
        names.Add(name);
        Version++;
    }

    public void Disable(string name)
    {
        if (names.Remove(name))
            Version++;
    }

    public void Set(IEnumerable<string> wanted)
    {
        // Copied before the list is cleared, as the wanted names may be read from it lazily.
        var list = wanted.Distinct().ToArray();
        names.Clear();
        names.AddRange(list);
        // Rises even when the names are the same.
        Version++;
    }
}
