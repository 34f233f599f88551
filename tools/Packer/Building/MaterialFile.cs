/*
 * Turns a material's JSON into the record that the engine reads. Build checks members and values
 * first and throws at the first wrong one, then looks for a source file that declares the shader.
 * CheckUse compares keywords and values with that shader's text, but only warns. Last, the members
 * are written in the order of the file, followed by a reference to the shader's source, or none.
 */
using System.Buffers;
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>A material's JSON: shader (its name), queue, keywords, and values by property name.</summary>
internal static class MaterialFile
{
    static readonly string[] Known = ["shader", "queue", "keywords", "values"];
    static readonly SearchValues<char> HexDigits = SearchValues.Create("0123456789ABCDEFabcdef");

    /// <summary>
    /// A name ending in .mat.json counts in any folder, plain .json only below material/.
    /// </summary>
    public static bool IsMaterial(string path) =>
        path.EndsWith(".mat.json", StringComparison.Ordinal)
            || path.StartsWith("material/", StringComparison.Ordinal) && path.EndsWith(".json", StringComparison.Ordinal);

    public static byte[] Build(string path, SourceReader sources, ReferenceList references)
    {
        var file = sources.Json(path);
        file.CheckMembers("a material", Known);
        foreach (var (_, value) in file.Find("values")?.Record() ?? [])
            if (!IsValue(value))
                throw value.Wrong("expected a number, 3 or 4 numbers in brackets, a colour like \"#FFCC80\", or a texture's \"@file\"");
        var shader = file.Find("shader") ?? throw file.Error("a material needs a \"shader\"");
        var source = FindShader(shader, sources);
        // The text is null when neither the sources nor the engine have the shader; CheckUse then
        // has nothing to compare names with and reports only values that are no textures.
        CheckUse(sources, file, shader.Text(), source == null ? EngineShaders.Find(shader.Text())
            : Encoding.UTF8.GetString(ShaderText.Build(source, sources)));
        var values = new ValueBuilder(references);
        // The count is given before the fields, so the 1 stands for "source", written after the
        // loop; another extra field must raise it.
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

    /// <summary>
    /// "#FFCC80" has length 7, and 9 leaves room for two more digits. [1, 0.5, 2] passes, [1, 2]
    /// does not; true and records are refused, while a JSON null passes.
    /// </summary>
    static bool IsValue(SourceValue value) => value.Plain switch
    {
        string text => text.StartsWith('@')
            || text.Length is 7 or 9 && text[0] == '#' && text.AsSpan(1).ContainsAnyExcept(HexDigits) == false,
        null => value.Items == null ? value.Members == null
            : value.Items.Count is 3 or 4 && value.Items.TrueForAll(static item => item.Plain is long or double),
        _ => value.Plain is not bool,
    };

    /// <summary>Keywords and values that change nothing: the shader never reads them, or they are no pictures.</summary>
    static void CheckUse(SourceReader sources, SourceValue file, string shader, string? text)
    {
        // A line "keywords A | B" yields A and B among its pieces. Without a text this stays null,
        // and null == false is false, so no keyword is reported.
        var keywords = text?.Split('\n').Where(static line => line.TrimStart().StartsWith("keywords", StringComparison.Ordinal))
            .SelectMany(static line => line.Split(' ', '\t', '=', '|')).ToArray();
        foreach (var keyword in file.Find("keywords")?.List() ?? [])
            if (keywords?.Contains(keyword.Text()) == false)
                sources.Warn(keyword, $"the shader {shader} has no keyword {keyword.Text()}");
        foreach (var (name, value) in file.Find("values")?.Record() ?? [])
        {
            if (text?.Contains(name, StringComparison.Ordinal) == false)
                sources.Warn(value, $"the shader {shader} knows no {name}");
            if (value.Plain is string target && target.StartsWith('@')
                && !AssetKinds.Fits(AssetKinds.Of(target[1..]), typeof(Texture)))
                sources.Warn(value, $"{name}: {target[1..]} is no texture");
        }
    }

    /// <summary>The engine brings shaders of its own, so an unknown name is no mistake for certain.</summary>
    static string? FindShader(SourceValue name, SourceReader sources)
    {
        // The closing bracket belongs to the search, so Lit does not find "[shader LitGlass]". The
        // first path that matches wins.
        var head = Encoding.UTF8.GetBytes($"[shader {name.Text()}]");
        foreach (var path in sources.Folder.Paths)
            if (path.EndsWith(".shader", StringComparison.Ordinal) && sources.Bytes(path).AsSpan().IndexOf(head) >= 0)
                return path;
        if (EngineShaders.Find(name.Text()) == null)
            sources.Warn(name, $"no shader is called {name.Text()}");
        // Null covers the engine's own shaders and unknown ones alike; only the unknown were
        // warned of.
        return null;
    }
}
