/*
 * Turns the text of a shader file into a name, tags, keyword groups, properties and finished
 * passes in one walk over its lines. Read remembers the current section: a line that starts with a
 * bracket goes to Open, a line of a source section is copied as it stands into a buffer, and the
 * rest is cut into words for Setting. Whether a pass is open decides which buffers are filled, so
 * the order of sections matters. ClosePass joins the buffers into the two stages of the pass, at
 * the next pass header and once more at the end of the text.
 */
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Kelmo.Engine;

/// <summary>
/// Reads a shader's text: a head with name, queue, tags, keywords and properties, then numbered passes with their state
/// and sources. A section starts with a bracket, which no line of shader source does. Sources before the first pass
/// serve every pass that has none of its own, shared ones all passes. A pass without a vertex stage goes over a picture.
/// </summary>
internal sealed class ShaderFile
{
    /// <summary>
    /// Goes into both stages of a picture pass, so that the vertex stage writes vUv and the
    /// fragment stage reads it under one declaration.
    /// </summary>
    const string PictureShared = "varying vec2 vUv;\n";

    /// <summary>
    /// Positions are taken as clip coordinates from -1 to 1 and need no camera. For vUv they are
    /// halved and shifted: -1 becomes 0, 0 becomes 0.5 and 1 becomes 1.
    /// </summary>
    const string PictureVertex = """
        void main()
        {
            vUv = aPosition.xy * 0.5 + 0.5;
            gl_Position = vec4(aPosition.xy, 0, 1);
        }
        """;

    readonly string source;
    readonly StringBuilder shared = new();
    readonly StringBuilder vertex = new();
    readonly StringBuilder fragment = new();
    /// <summary>
    /// These three hold the sources of the open pass alone and are emptied when it closes; the
    /// three above keep their text for the whole file.
    /// </summary>
    readonly StringBuilder passShared = new();
    readonly StringBuilder passVertex = new();
    readonly StringBuilder passFragment = new();
    /// <summary>
    /// Null until the first pass header. From then on, source sections fill the buffers of the pass
    /// instead of those of the file.
    /// </summary>
    ShaderPass? pass;
    /// <summary>
    /// Counts from 1, because Read raises it before it looks at a line. Error messages and the
    /// #line directives rest on it.
    /// </summary>
    int lineNumber;

    ShaderFile(string source) => this.source = source;

    public string Name { get; private set; } = "";

    public int Queue { get; private set; } = 2000;

    public Dictionary<string, string> Tags { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>At most one keyword of each group holds at a time.</summary>
    public List<string[]> KeywordGroups { get; } = [];

    public List<ShaderProperty> Properties { get; } = [];

    public List<ShaderPass> Passes { get; } = [];

    /// <param name="source">File name for messages.</param>
    /// <exception cref="ShaderException">The text is no shader file.</exception>
    public static ShaderFile Read(string text, string source)
    {
        var file = new ShaderFile(source);
        var section = "";
        foreach (var line in text.ReplaceLineEndings("\n").Split('\n'))
        {
            file.lineNumber++;
            // The bracket is tested first, since a source section has no end mark of its own: it
            // runs until the next header.
            if (line.StartsWith('['))
                section = file.Open(line);
            else if (file.SourceOf(section) is { } lines)
                lines.Append(line).Append('\n');
            else if (Words(line) is { Length: > 0 } words)
                file.Setting(section, words, line);
        }

        // No header follows the last pass, so it would be missing from Passes without this call.
        file.ClosePass();
        if (file.Name.Length == 0 || file.Passes.Count == 0)
            throw file.Error("a shader needs a section [shader NAME] and a pass");
        return file;
    }

    static string[] Words(string line)
    {
        // Cuts the line at the first //, then splits at any white space. No word is ever empty,
        // which is why other methods may look at word[0] without a test.
        var comment = line.IndexOf("//", StringComparison.Ordinal);
        return (comment < 0 ? line : line[..comment]).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
    }

    string Open(string line)
    {
        var end = line.IndexOf(']');
        if (end < 0)
            throw Error("a section ends with ]");
        var words = Words(line[1..end]);
        switch (words)
        {
            case ["shader", ..]:
                // Taken from the line and not from the words, so that spaces within a name stay as
                // written: [shader Water  Deep] keeps both of them.
                Name = line[1..end]["shader".Length..].Trim();
                return "shader";
            case ["pass", var number, ..]:
                // The old pass must take its sources out of the buffers before the new one begins
                // to fill them.
                ClosePass();
                // Whatever follows the number is the name: [pass 2 depth only] gives number 2 and
                // the name "depth only", and [pass 2] an empty name.
                pass = new ShaderPass(Integer(number), string.Join(' ', words[2..]));
                return "pass";
            case ["shared"] or ["vertex"] or ["fragment"]:
                var lines = SourceOf(words[0])!;
                lines.Append(CultureInfo.InvariantCulture, $"#line {lineNumber + 1}\n");
                return words[0];
            default:
                throw Error($"there is no section {line}");
        }
    }

    /// <summary>
    /// Null says that the lines of the section are settings, not source. Read uses this to tell the
    /// two apart.
    /// </summary>
    StringBuilder? SourceOf(string section) => section switch
    {
        "shared" => pass == null ? shared : passShared,
        "vertex" => pass == null ? vertex : passVertex,
        "fragment" => pass == null ? fragment : passFragment,
        _ => null,
    };

    void ClosePass()
    {
        // The first pass header comes here with nothing to close; what the file's buffers hold
        // then must stay for the passes to come.
        if (pass == null)
            return;
        // No vertex source in the pass and none before the first pass: the built-in stage for
        // pictures steps in.
        var isPicture = passVertex.Length + vertex.Length == 0;
        // What the file shares stands before what the pass shares, as GLSL wants a function
        // declared before it is used.
        var common = (isPicture ? PictureShared : "") + shared + passShared;
        pass.Vertex = common + (isPicture ? PictureVertex : passVertex.Length > 0 ? passVertex : vertex);
        pass.Fragment = common + (passFragment.Length > 0 ? passFragment : fragment);
        // The tags are read at this moment, so a RenderType counts for a pass only if its line
        // stands before the pass closes.
        pass.State = pass.State with
        {
            IsCutout = "Cutout".Equals(Tags.GetValueOrDefault("RenderType"), StringComparison.OrdinalIgnoreCase),
        };
        // Found when the second pass closes, so the message names the line of the header after it
        // or the last line of the file.
        if (Passes.Exists(known => known.Number == pass.Number))
            throw Error($"pass {pass.Number} is there twice");
        Passes.Add(pass);
        passShared.Clear();
        passVertex.Clear();
        passFragment.Clear();
    }

    void Setting(string section, string[] words, string line)
    {
        switch (words)
        {
            case ["for", var tag, "=", var value] when pass != null:
                pass.DrawsOnly = (tag, value);
                break;
            case ["tag", var tag, "=", var value] when section == "shader":
                Tags[tag] = value;
                break;
            case ["queue", "=", var queue] when section == "shader":
                Queue = Integer(queue);
                break;
            case ["keywords", "=", ..] when section == "shader":
                // Joined and split again, so that the bar may stand with or without spaces:
                // "keywords = A B | C" gives the groups A, B and C alone.
                foreach (var group in string.Join(' ', words[2..]).Split('|'))
                    KeywordGroups.Add(Words(group));
                break;
            // The leading underscore is what marks a property; without it, a line in the head has
            // to be one of the settings above.
            case [['_', ..] name, "=", var kind, .. var rest] when section == "shader":
                Properties.Add(Property(name, kind, rest));
                break;
            case [_, "=", ..] when pass != null:
                States(words);
                break;
            default:
                throw Error($"\"{line.Trim()}\" is not understood here");
        }
    }

    /// <summary>Several settings may share a line: <c>cull = off   depth = always</c>.</summary>
    void States(string[] words)
    {
        for (var start = 0; start < words.Length;)
        {
            // Looks for the next equals sign; the word before it is the next setting's name and
            // ends this one's values. In "cull = off depth = always" the search from index 2 finds
            // 4, so the values of cull are words 2 up to 3 and the next round starts at 3. The
            // search start never lies past the end, because each later round begins one word
            // before a known equals sign.
            var end = Array.IndexOf(words, "=", start + 2);
            end = end < 0 ? words.Length : end - 1;
            // Name, sign and one value make three words at least. "cull =" has two, and "cull = =
            // off" leaves only one before the next name.
            if (end - start < 3 || words[start + 1] != "=")
                throw Error($"\"{words[start]}\" needs a value");
            State(words[start], words[(start + 2)..end]);
            start = end;
        }
    }

    void State(string name, string[] values)
    {
        // Each setting replaces the state with a changed copy, so settings add up over several
        // lines and a repeated one overrides the earlier. The stencil is kept beside the state and
        // is set below.
        var state = pass!.State;
        pass.State = name switch
        {
            "cull" => state with { Cull = Choice<CullMode>(values[0]) },
            "depth" => state with { Depth = Choice<CompareMode>(values[0]) },
            "write" => state with { WritesDepth = IsOn(values[0]) },
            "offset" => state with { DepthOffset = Number(values[0]) },
            "blend" => state with { Blend = Blend(values) },
            "colours" => state with { Mask = Mask(values[0]) },
            "stencil" => state,
            _ => throw Error($"a pass has no setting \"{name}\""),
        };
        if (name == "stencil")
            pass.Stencil = Stencil(values);
    }

    ShaderProperty Property(string name, string kind, string[] values)
    {
        switch (kind)
        {
            case "texture" or "cube":
                var isCube = kind == "cube";
                // The value holds no texture; the default is a name that is looked up when the
                // program binds its textures.
                return new ShaderProperty(
                    name, isCube ? ShaderPropertyKind.Cube : ShaderPropertyKind.Texture,
                    new PropertyValue(PropertyKind.Texture, default), values is [var texture] ? texture : "white");
            case "number":
                return new ShaderProperty(
                    name, ShaderPropertyKind.Number, PropertyValue.Of(values is [var number] ? Number(number) : 0));
            case "colour" or "vector":
                // Components that are not given keep this start: "colour 1 0 0" becomes 1, 0, 0, 1
                // and stays opaque, "vector 1" becomes 1, 0, 0, 0.
                var vector = kind == "colour" ? Vector4.One : Vector4.Zero;
                for (var i = 0; i < Math.Min(values.Length, 4); i++)
                    vector[i] = Number(values[i]);
                return new ShaderProperty(
                    name, kind == "colour" ? ShaderPropertyKind.Colour : ShaderPropertyKind.Vector, PropertyValue.Of(vector));
            case "matrix":
                // Has no default of its own; ShaderProgram writes the identity where it finds no
                // matrices.
                return new ShaderProperty(name, ShaderPropertyKind.Matrix, default);
            default:
                throw Error($"a property cannot be a \"{kind}\"");
        }
    }

    /// <summary>
    /// A single word names a ready mixture. With alpha, the source's own alpha counts in full: 0.5
    /// over a solid 1 gives 0.5 + 0.5 = 1, where the colour factors would leave 0.25 + 0.5 = 0.75
    /// and make the target see-through.
    /// </summary>
    BlendState Blend(string[] values) => values switch
    {
        ["off"] => BlendState.Off,
        ["alpha"] => Mix(BlendFactor.SourceAlpha, BlendFactor.OneMinusSourceAlpha) with
        {
            SourceAlpha = BlendFactor.One,
        },
        ["premultiplied"] => Mix(BlendFactor.One, BlendFactor.OneMinusSourceAlpha),
        ["add"] => Mix(BlendFactor.SourceAlpha, BlendFactor.One),
        ["multiply"] => Mix(BlendFactor.TargetColour, BlendFactor.Zero),
        [var source, var target] => Mix(Choice<BlendFactor>(source), Choice<BlendFactor>(target)),
        [var source, var target, var sourceAlpha, var targetAlpha] => new BlendState(
            Choice<BlendFactor>(source), Choice<BlendFactor>(target),
            Choice<BlendFactor>(sourceAlpha), Choice<BlendFactor>(targetAlpha), BlendOperation.Add),
        _ => throw Error("blend takes off, alpha, premultiplied, add, multiply, or two or four factors"),
    };

    /// <summary>
    /// Uses the same two factors for colour and alpha.
    /// </summary>
    static BlendState Mix(BlendFactor source, BlendFactor target) => new(source, target, source, target, BlendOperation.Add);

    /// <summary>Comparison, reference, and what happens where the test passes.</summary>
    StencilState Stencil(string[] values) => values is [var compare, var reference, .. var rest]
        ? new StencilState(
            Choice<CompareMode>(compare), (byte)Integer(reference),
            Pass: rest is [var operation] ? Choice<StencilOperation>(operation) : StencilOperation.Keep)
        : throw Error("stencil takes a comparison, a number and an operation");

    ColourMask Mask(string letters)
    {
        var mask = ColourMask.None;
        // Tested before the letters, since "none" would otherwise fail at its n.
        if (letters == "none")
            return mask;
        foreach (var letter in letters)
        {
            mask |= letter switch
            {
                'r' => ColourMask.Red,
                'g' => ColourMask.Green,
                'b' => ColourMask.Blue,
                'a' => ColourMask.Alpha,
                _ => throw Error("colours takes letters out of rgba, or none"),
            };
        }

        return mask;
    }

    /// <summary>
    /// Enum.TryParse also reads numbers, so a word such as 7 would pass as a value without a name;
    /// a leading digit is therefore refused first.
    /// </summary>
    T Choice<T>(string word) where T : struct, Enum =>
        !char.IsAsciiDigit(word[0]) && Enum.TryParse<T>(word, ignoreCase: true, out var value)
            ? value
            : throw Error($"\"{word}\" is none of {string.Join(", ", Enum.GetNames<T>())}");

    bool IsOn(string word) => word switch
    {
        "on" => true,
        "off" => false,
        _ => throw Error("this setting is on or off"),
    };

    /// <summary>
    /// NumberStyles.None allows digits alone: "-1", "+1" and "1.5" are errors, and so is a number
    /// too large for an int.
    /// </summary>
    int Integer(string word) => int.TryParse(word, NumberStyles.None, CultureInfo.InvariantCulture, out var value)
        ? value
        : throw Error($"\"{word}\" is no whole number");

    /// <summary>
    /// The invariant culture keeps the point as decimal sign, whatever the language of the machine.
    /// </summary>
    float Number(string word) => float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)
        ? value
        : throw Error($"\"{word}\" is no number");

    ShaderException Error(string what) => new($"{source}, line {lineNumber}: {what}");
}
