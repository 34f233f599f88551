/*
 * Converts the table of bundle dependencies to bytes and back. Write and Read mirror each other,
 * with a count before each list, so a change to one needs the same change in the other.
 */
namespace Kelmo.Engine;

/// <summary>Count, then for each bundle its name, the number of its dependencies and their names.</summary>
internal static class ManifestReader
{
    public static BundleManifest Read(AssetSource source)
    {
        using var reader = source.Reader();
        var needed = new Dictionary<string, string[]>(StringComparer.Ordinal);
        for (var bundles = reader.ReadInt32(); bundles > 0; bundles--)
        {
            var name = reader.ReadString();
            // Grows as names arrive, so a count that is too high ends in a failed read and not in
            // a large allocation.
            var names = new List<string>();
            for (var count = reader.ReadInt32(); count > 0; count--)
                names.Add(reader.ReadString());
            // If a bundle is listed twice, its last list counts.
            needed[name] = [.. names];
        }

        return new BundleManifest(needed);
    }

    public static byte[] Write(IReadOnlyDictionary<string, string[]> needed)
    {
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        writer.Write(needed.Count);
        foreach (var (name, names) in needed)
        {
            writer.Write(name);
            writer.Write(names.Length);
            foreach (var other in names)
                writer.Write(other);
        }

        writer.Flush();
        return output.ToArray();
    }
}
