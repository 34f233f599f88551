using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A program for the graphics device, with numbered passes. A broken one draws in a colour nobody can miss.</summary>
public sealed partial class Shader : EngineObject
{
    readonly ShaderFile? file;
    readonly ShaderPass[] passes;
    readonly Dictionary<(int Pass, int Variant, LightParts Lights), ShaderProgram?> programs = [];
    int? queue;

    Shader(ShaderFile? file, string name)
    {
        this.file = file;
        Name = name;
        passes = file == null ? [] : [.. file.Passes.OrderBy(pass => pass.Number)];
        foreach (var property in file?.Properties ?? [])
            Defaults.Set(property.Id, property.Default);
        MakesShadows = Tag("Shadow").Equals("Yes", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Lowest quality first; a shader above the limit still draws.</summary>
    public int MaximumLod { get; set; } = int.MaxValue;

    public static int GlobalMaximumLod { get; set; } = int.MaxValue;

    public static string GlobalPipelineTag { get; set; } = "";

    /// <summary>False when its text cannot be read, or the device refuses its first pass.</summary>
    public bool IsSupported => passes.Length > 0
        && (GraphicsDevice.Current == null || Program(Runtime.Current.Rendering, 0, 0) != null);

    public int RenderQueue => queue ?? file?.Queue ?? 2000;

    internal override long HeldBytes =>
        passes.Sum(static pass => (long)pass.Vertex.Length + pass.Fragment.Length) * sizeof(char);

    internal ReadOnlySpan<ShaderPass> Passes => passes;

    internal IReadOnlyList<ShaderProperty> Properties => file?.Properties ?? [];

    internal PropertyValues Defaults { get; } = new();

    /// <summary>
    /// Its transparent passes cast shadows, as solid ones always do. What it draws in place of other shaders are shadows.
    /// </summary>
    internal bool MakesShadows { get; }

    /// <summary>The loaded shader of that name.</summary>
    public static Shader? Find(string name) => Runtime.Current.Rendering.Shaders.Find(name);

    public static void EnableKeyword(string name) => Runtime.Current.Rendering.Keywords.Enable(name);

    public static void DisableKeyword(string name) => Runtime.Current.Rendering.Keywords.Disable(name);

    public static bool IsKeywordEnabled(string name) => Runtime.Current.Rendering.Keywords.Has(name);

    /// <summary>Compiles every loaded shader without keywords, so that its first drawing does not wait.</summary>
    public static void WarmUpAll()
    {
        foreach (var shader in Runtime.Current.Objects.All<Shader>())
            _ = shader.IsSupported;
    }

    /// <summary>The number of a property name: the same for the whole process.</summary>
    public static int PropertyId(string name) => PropertyIds.Of(name);

    /// <summary>Reads a shader file's text. A wrong one is logged and gives a shader that draws as broken.</summary>
    /// <param name="source">File name for messages.</param>
    internal static Shader Read(string text, string source)
    {
        try
        {
            var file = ShaderFile.Read(text, source);
            return new Shader(file, file.Name);
        }
        catch (ShaderException exception)
        {
            EngineLog.Write(exception.Message, LogKind.Error);
            return new Shader(null, source);
        }
    }

    internal string Tag(string name) => file?.Tags.GetValueOrDefault(name) ?? "";

    /// <summary>Place of a pass among <see cref="Passes"/>, -1 for a number that the shader does not have.</summary>
    internal int IndexOf(int passNumber)
    {
        for (var i = 0; i < passes.Length; i++)
            if (passes[i].Number == passNumber)
                return i;
        return -1;
    }

    /// <summary>One number for the choice that two sets of keywords make in every group.</summary>
    internal int Variant(Keywords own, Keywords global)
    {
        var variant = 0;
        if (file == null)
            return variant;
        foreach (var group in file.KeywordGroups)
            variant = variant * (group.Length + 1) + Choice(group, own, global);
        return variant;
    }

    /// <summary>Compiled at first use; null when the device refuses it, which is logged once.</summary>
    internal ShaderProgram? Program(RenderSystem system, int pass, int variant, LightParts lights = LightParts.None)
    {
        if (programs.TryGetValue((pass, variant, lights), out var program))
            return program;
        var keywords = Choices(variant);
        try
        {
            var (vertex, fragment) = ShaderSource.Complete(passes[pass], Properties, keywords, lights);
            program = new ShaderProgram(system.Device.Link(vertex, fragment), Properties, Defaults);
        }
        catch (ShaderException exception)
        {
            EngineLog.Write($"Shader {Name}, pass {passes[pass].Number}: {exception.Message.ReplaceLineEndings("; ")}",
                LogKind.Error);
            // Names or textures of its own may be in the way of lamps and shadows: it goes on without.
            if (lights != LightParts.None)
                program = Program(system, pass, variant, lights == LightParts.All ? LightParts.Lamps : LightParts.None);
        }

        programs.Add((pass, variant, lights), program);
        return program;
    }

    /// <summary>False before its first use.</summary>
    internal bool TryGetProgram(int pass, int variant, LightParts lights, out ShaderProgram? program) =>
        programs.TryGetValue((pass, variant, lights), out program);

    /// <summary>
    /// One for which nobody has to wait, and which draws the same under other lights: that with most of the wanted ones, or of
    /// equals the one that was drawn last.
    /// </summary>
    /// <param name="without">What must not fall on it.</param>
    internal ShaderProgram? ReadyProgram(int pass, int variant, LightParts wanted, LightParts without)
    {
        ShaderProgram? best = null;
        var most = (Parts: 0, LastDraw: 0L);
        for (var lights = LightParts.None; lights <= LightParts.All; lights++)
        {
            if ((lights & without) != 0 || !programs.TryGetValue((pass, variant, lights), out var program) || program == null)
                continue;
            var found = (BitOperations.PopCount((uint)(lights & wanted)), program.LastDraw);
            if (program.WasDrawn && found.CompareTo(most) > 0)
                (best, most) = (program, found);
        }

        return best;
    }

    /// <summary>The place of the first word that is on, counted from 1; 0 for none.</summary>
    static int Choice(string[] group, Keywords own, Keywords global)
    {
        for (var i = 0; i < group.Length; i++)
            if (own.Has(group[i]) || global.Has(group[i]))
                return i + 1;
        return 0;
    }

    List<string> Choices(int variant)
    {
        var chosen = new List<string>();
        for (var i = (file?.KeywordGroups.Count ?? 0) - 1; i >= 0; i--)
        {
            var group = file!.KeywordGroups[i];
            var choice = variant % (group.Length + 1);
            variant /= group.Length + 1;
            if (choice > 0)
                chosen.Add(group[choice - 1]);
        }

        return chosen;
    }
}
