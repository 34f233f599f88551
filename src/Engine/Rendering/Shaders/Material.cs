using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A shader with values. Names that the shader lists fall back to its defaults, others to the global values.</summary>
public partial class Material : EngineObject, IPropertyHolder
{
    public Material(Shader shader)
    {
        Data = new MaterialData { Shader = shader };
        Name = shader == null ? "" : shader.Name;
    }

    public Material(Material source)
    {
        Data = new MaterialData { Shader = source.Data.Shader };
        Name = source.Name;
        (GiFlags, DoubleSidedGi, Instancing) = (source.GiFlags, source.DoubleSidedGi, source.Instancing);
        CopyProperties(source);
    }

    Material(Material source, StencilState stencil)
    {
        Data = source.Data;
        Name = source.Name;
        Stencil = stencil;
    }

    /// <summary>Another shader keeps the values, and finds those of the same names.</summary>
    public Shader? Shader
    {
        get => Data.Shader;
        set => Data.Shader = value;
    }

    public Colour Colour
    {
        get => this.GetColour(PropertyIds.Colour);
        set => this.SetColour(PropertyIds.Colour, value);
    }

    public Texture? MainTexture
    {
        get => this.GetTexture(PropertyIds.MainTexture);
        set => this.SetTexture(PropertyIds.MainTexture, value);
    }

    public Vector2 MainTextureOffset
    {
        get => GetTextureOffset(PropertyIds.MainTexture);
        set => SetTextureOffset(PropertyIds.MainTexture, value);
    }

    public Vector2 MainTextureScale
    {
        get => GetTextureScale(PropertyIds.MainTexture);
        set => SetTextureScale(PropertyIds.MainTexture, value);
    }

    /// <summary>Lower ones are drawn first; from 2500 on sorted from far to near. Below 0 follows the shader.</summary>
    public int RenderQueue
    {
        get => Data.Queue ?? Data.Shader?.RenderQueue ?? 2000;
        set => Data.Queue = value < 0 ? null : value;
    }

    internal override long HeldBytes => Data.Values.HeldBytes;

    public int GiFlags { get; set; }

    public bool DoubleSidedGi { get; set; }

    /// <summary>Kept; equal neighbours are drawn as one either way.</summary>
    public bool Instancing { get; set; }

    public string[] EnabledKeywords
    {
        get => Data.Keywords.ToArray();
        set => Data.Keywords.Set(value);
    }

    public int PassCount => Data.Shader?.Passes.Length ?? 0;

    internal MaterialData Data { get; }

    /// <summary>Set on the variants that canvases draw inside masks.</summary>
    internal StencilState? Stencil { get; }

    PropertyValues IPropertyHolder.Values => Values;

    PropertyValues Values => Data.Values;

    public bool HasProperty(int id) => Data.Shader?.Defaults.Has(id) ?? false;

    public bool HasProperty(string name) => HasProperty(PropertyIds.Of(name));

    public void EnableKeyword(string name) => Data.Keywords.Enable(name);

    public void DisableKeyword(string name) => Data.Keywords.Disable(name);

    public bool IsKeywordEnabled(string name) => Data.Keywords.Has(name);

    public void SetPassEnabled(string pass, bool enabled)
    {
        if (enabled)
            Data.HiddenPasses.Remove(pass);
        else
            Data.HiddenPasses.Add(pass);
    }

    public bool GetPassEnabled(string pass) => !Data.HiddenPasses.Contains(pass);

    public string PassName(int index) => Passes[Checked(index)].Name;

    /// <summary>-1 for an unknown name.</summary>
    public int FindPass(string name)
    {
        for (var i = 0; i < PassCount; i++)
            if (Passes[i].Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                return Passes[i].Number;
        return -1;
    }

    public void SetOverrideTag(string name, string value) => Data.Tags[name] = value;

    public string GetTag(string name, bool searchFallbacks, string defaultValue = "")
    {
        if (Data.Tags.TryGetValue(name, out var own))
            return own;
        return Data.Shader?.Tag(name) is { Length: > 0 } value ? value : defaultValue;
    }

    /// <summary>Mixes numbers, vectors and colours that either material has set.</summary>
    public void Lerp(Material from, Material to, float fraction)
    {
        foreach (var id in to.Values.Ids.ToArray().Union(from.Values.Ids.ToArray()))
        {
            var kind = (to.Values.Has(id) ? to : from).Values.Find(id).Kind;
            if (kind == PropertyKind.Vector)
                this.SetVector(id, Vector4.Lerp(from.GetVector(id), to.GetVector(id), fraction));
            else if (kind == PropertyKind.Number)
                this.SetFloat(id, float.Lerp(from.GetFloat(id), to.GetFloat(id), fraction));
        }
    }

    /// <summary>What is drawn at once from now on uses this pass. False when the material has none of that number.</summary>
    public bool ActivatePass(int number) => Runtime.Current.Rendering.Activate(this, number);

    /// <summary>Takes over values, keywords and queue of the other, and keeps its own shader.</summary>
    public void CopyProperties(Material source)
    {
        Data.Values.CopyFrom(source.Data.Values);
        Data.Keywords.Set(source.Data.Keywords.ToArray());
        Data.Queue = source.Data.Queue;
        foreach (var (name, value) in source.Data.Tags)
            Data.Tags[name] = value;
        Data.HiddenPasses.UnionWith(source.Data.HiddenPasses);
    }

    public string[] TextureNames() => [.. Textures.Select(property => property.Name)];

    public void TextureNames(List<string> into)
    {
        into.Clear();
        into.AddRange(Textures.Select(property => property.Name));
    }

    public int[] TextureIds() => [.. Textures.Select(property => property.Id)];

    public void TextureIds(List<int> into)
    {
        into.Clear();
        into.AddRange(Textures.Select(property => property.Id));
    }

    /// <summary>The same material under a stencil test: later changes of this one show in it.</summary>
    internal Material Inside(StencilState stencil) => new Material(this, stencil).ForAll();

    private protected override EngineObject Duplicate() => new Material(this);

    ReadOnlySpan<ShaderPass> Passes => Data.Shader == null ? [] : Data.Shader.Passes;

    IEnumerable<ShaderProperty> Textures => Data.Shader?.Properties
        .Where(property => property.Kind is ShaderPropertyKind.Texture or ShaderPropertyKind.Cube) ?? [];

    int Checked(int index) => (uint)index < (uint)PassCount
        ? index
        : throw new ArgumentOutOfRangeException(nameof(index), index, $"{Name} has {PassCount} passes");
}
