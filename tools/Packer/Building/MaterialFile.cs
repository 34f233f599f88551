using System.Text;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>A material's JSON: shader (its name), queue, keywords, and values by property name.</summary>
internal static class MaterialFile
{
    static readonly string[] Known = ["shader", "queue", "keywords", "values"];

    public static byte[] Build(string path, SourceReader sources, ReferenceList references)
    {
        var file = sources.Json(path);
        foreach (var (name, value) in file.Record())
            if (!Known.Contains(name))
                throw value.Error($"a material has no \"{name}\", only {string.Join(", ", Known)}");
        var shader = file.Find("shader") ?? throw file.Error("a material needs a \"shader\"");
        var source = FindShader(shader, sources);
        var values = new ValueBuilder(references);
        return RecordData.ToArray(writer => writer.Record(file.Record().Count + 1, () =>
        {
            foreach (var (name, value) in file.Record())
            {
                writer.Field(name);
                values.Write(writer, value);
            }

            // For programs in which nobody has loaded the shader of that name.
            writer.Field("source");
            if (source == null)
                writer.None();
            else
                writer.Asset(references.Add(source, "", BundlePlan.BundleOf(source)!));
        }));
    }

    /// <summary>The engine brings shaders of its own, so an unknown name is no mistake for certain.</summary>
    static string? FindShader(SourceValue name, SourceReader sources)
    {
        var head = Encoding.UTF8.GetBytes($"[shader {name.Text()}]");
        foreach (var path in sources.Folder.Paths)
            if (path.EndsWith(".shader", StringComparison.Ordinal) && sources.Bytes(path).AsSpan().IndexOf(head) >= 0)
                return path;
        if (!EngineShaders.Contains(name.Text()))
            Warnings.Add(name, $"no shader is called {name.Text()}");
        return null;
    }
}
