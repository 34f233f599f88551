using Kelmo.Engine;

namespace Kelmo;

/// <summary>Materials of the scene that wear the wet variant of their shader while it rains.</summary>
sealed class WetMaterials
{
    static readonly Dictionary<string, string> variants = new(StringComparer.Ordinal)
    {
        ["Scene/Ground"] = "Scene/Ground Wet",
        ["Scene/Prop"] = "Scene/Prop Wet",
    };

    /// <summary>By name; with the shader of before while they are wet.</summary>
    readonly Dictionary<string, (Material Material, Shader? Dry)> all = new(StringComparer.Ordinal);

    Texture? texture;
    bool enabled = true;
    bool hasDryOnes;
    float goal = 0.15f;
    float shine = 0.9f;
    float wetness;

    public void Set(bool enabled, float wetness, float shine)
    {
        (this.enabled, goal, this.shine) = (enabled, wetness, shine);
        if (!enabled)
            Restore();
    }

    /// <summary>The first material of a name counts.</summary>
    public void Register(string name, Material material) => hasDryOnes |= all.TryAdd(name, (material, null));

    public void Begin(Texture? texture) => (this.texture, wetness, hasDryOnes) = (texture, 0, true);

    /// <summary>Once a frame: a little wetter, up to the goal.</summary>
    public void Soak()
    {
        if (!enabled)
            return;
        if (hasDryOnes)
            PutOnWetShaders();
        if (goal > wetness)
            SetWetness(wetness + goal * 0.002f);
    }

    public void Dry()
    {
        if (enabled)
            SetWetness(Math.Max(0, wetness - goal * 0.2f));
    }

    public void Restore()
    {
        foreach (var (name, (material, dry)) in all)
        {
            if (dry == null)
                continue;
            if (material != null)
                material.Shader = dry;
            all[name] = (material!, null);
        }

        hasDryOnes = true;
    }

    public void Clear() => all.Clear();

    void PutOnWetShaders()
    {
        hasDryOnes = false;
        foreach (var (name, (material, dry)) in all)
        {
            if (dry != null || material == null || material.Shader is not { } shader
                || !variants.TryGetValue(shader.Name, out var variant)
                || ShaderRegistry.CurrentInstance.FindShader(variant, useFallback: false) is not { } wet)
                continue;
            all[name] = (material, shader);
            material.Shader = wet;
            material.SetTexture(ShaderRegistry.WetTexId, texture);
            material.SetFloat(ShaderRegistry.WetAmountId, wetness);
            material.SetFloat(ShaderRegistry.WetFloatId, shine);
        }
    }

    void SetWetness(float value)
    {
        wetness = value;
        foreach (var (material, _) in all.Values)
            if (material != null)
                material.SetFloat(ShaderRegistry.WetAmountId, wetness);
    }
}
