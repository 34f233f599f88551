/*
 * Maps each path below package and server to an MD5 sum of its file, or to the text itself for
 * manifests, so that two packed folders can be compared entry by entry.
 */
using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Kelmo;

/// <summary>What lies in a folder that was packed, but for what depends on earlier runs: versions and update archives.</summary>
static partial class ReleaseContents
{
    public static SortedDictionary<string, string> Of(string output)
    {
        // Ordinal order is the same under every culture.
        var contents = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var part in (string[])["package", "server"])
            foreach (var file in Directory.GetFiles(Path.Combine(output, part), "*", SearchOption.AllDirectories))
                if (!file.Contains("/update/") && !file.EndsWith("/manifest_res.zip"))
                    contents.Add(file[output.Length..], file.EndsWith("_manifest.json") || file.EndsWith("/manifest_res.json")
                        ? Versions().Replace(File.ReadAllText(file), "")
                        : Convert.ToHexString(MD5.HashData(File.ReadAllBytes(file))));
        return contents;
    }

    /// <summary>
    /// Matches only compact JSON: "version":12 is cut out, but with a space after the colon it
    /// would stay and make equal releases differ.
    /// </summary>
    [GeneratedRegex("\"version\":[0-9]+")]
    private static partial Regex Versions();
}
