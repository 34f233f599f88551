namespace Kelmo.Engine;

/// <summary>What a material and its variants inside masks have in common: a change of one shows in all.</summary>
internal sealed class MaterialData
{
    static int lastId;

    (Shader? Shader, int Own, int Global) variantOf = (null, -1, -1);
    int variant;
    Shader? shader;
    ShaderProgram?[] casters = [];

    /// <summary>Groups draws of one material when they are sorted.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public Shader? Shader
    {
        get => shader;
        set
        {
            shader = value;
            Values.Defaults = value?.Defaults;
        }
    }

    public PropertyValues Values { get; } = new();

    public Keywords Keywords { get; } = new();

    /// <summary>None follows the shader.</summary>
    public int? Queue { get; set; }

    public Dictionary<string, string> Tags { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Names of passes that are switched off.</summary>
    public HashSet<string> HiddenPasses { get; } = new(StringComparer.OrdinalIgnoreCase);

    public bool IsHidden(ShaderPass pass) => HiddenPasses.Count > 0 && HiddenPasses.Contains(pass.Name);

    /// <summary>The program with which a pass has cast its last shadow: it may go on while a new one is compiled.</summary>
    public ref ShaderProgram? Caster(int pass)
    {
        if (pass >= casters.Length)
            Array.Resize(ref casters, pass + 1);
        return ref casters[pass];
    }

    /// <summary>Which programs of a shader the present keywords choose.</summary>
    public int Variant(Shader drawnWith, Keywords global)
    {
        var wanted = (drawnWith, Keywords.Version, global.Version);
        if (variantOf != wanted)
        {
            variantOf = wanted;
            variant = drawnWith.Variant(Keywords, global);
        }

        return variant;
    }
}
