using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Names of the shaders that are part of the engine.</summary>
internal static class EngineShaders
{
    static readonly HashSet<string> Names = Read();

    public static bool Contains(string name) => Names.Contains(name);

    static HashSet<string> Read()
    {
        var names = new HashSet<string>(StringComparer.Ordinal);
        var engine = typeof(Bundle).Assembly;
        foreach (var file in engine.GetManifestResourceNames().Where(static file =>
            file.EndsWith(".shader", StringComparison.Ordinal)))
        {
            using var reader = new StreamReader(engine.GetManifestResourceStream(file)!);
            if (reader.ReadLine() is { } line && line.StartsWith("[shader ", StringComparison.Ordinal))
                names.Add(line["[shader ".Length..].TrimEnd(']', ' '));
        }

        return names;
    }
}
