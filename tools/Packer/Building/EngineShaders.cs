/*
 * Gathers the shader texts embedded in the engine's assembly into a table when the class is first
 * used, and Find looks them up by exact name. The name comes from the first line of each resource,
 * not from its file name.
 */
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>The shaders that are part of the engine, by name.</summary>
internal static class EngineShaders
{
    /// <summary>
    /// Filled once; two resources with the same shader name would make Add throw here.
    /// </summary>
    static readonly Dictionary<string, string> Texts = Read();

    /// <summary>Null when the engine has no such shader.</summary>
    public static string? Find(string name) => Texts.GetValueOrDefault(name);

    static Dictionary<string, string> Read()
    {
        var texts = new Dictionary<string, string>(StringComparer.Ordinal);
        var engine = typeof(Bundle).Assembly;
        foreach (var file in engine.GetManifestResourceNames().Where(static file =>
            file.EndsWith(".shader", StringComparison.Ordinal)))
        {
            using var reader = new StreamReader(engine.GetManifestResourceStream(file)!);
            // The line [shader Water] gives the name Water. It is already consumed, so the stored
            // text begins with the second line. A resource that starts otherwise is passed over.
            if (reader.ReadLine() is { } line && line.StartsWith("[shader ", StringComparison.Ordinal))
                texts.Add(line["[shader ".Length..].TrimEnd(']', ' '), reader.ReadToEnd());
        }

        return texts;
    }
}
