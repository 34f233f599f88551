/*
 * Swaps registered materials to the wet variant of their shader and moves one shared wetness up or
 * down for all of them. Materials wait in the dictionary until Soak finds hasDryOnes set and
 * dresses them; Soak then raises the wetness and Dry lowers it. Restore gives back the shaders
 * kept in the wearers, and must run before Clear, which forgets them.
 */
using System.Collections.Frozen;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Materials of the scene that wear the wet variant of their shader while it rains.</summary>
sealed class WetMaterials
{
    static readonly FrozenDictionary<string, string> variants = new Dictionary<string, string>
    {
        ["Scene/Ground"] = "Scene/Ground Wet",
        ["Scene/Prop"] = "Scene/Prop Wet",
    }.ToFrozenDictionary(StringComparer.Ordinal);

    readonly Dictionary<string, Wearer> all = new(StringComparer.Ordinal);
    Texture? texture;
    bool enabled = true;
    /// <summary>
    /// Set by a newly registered name and by Restore, so that Soak looks for shaders only when
    /// there may be something to swap.
    /// </summary>
    bool hasDryOnes;
    float goal = 0.15f;
    float shine = 0.9f;
    float wetness;

    public void Set(bool enabled, float wetness, float shine)
    {
        (this.enabled, goal, this.shine) = (enabled, wetness, shine);
        // The wetness reached so far is kept; only Begin sets it back to 0.
        if (!enabled)
            Restore();
    }

    /// <summary>The first material of a name counts.</summary>
    public void Register(string name, Material material) => hasDryOnes |= all.TryAdd(name, new Wearer(material));

    public void Begin(Texture? texture) => (this.texture, wetness) = (texture, 0);

    /// <summary>Once a frame: a little wetter, up to the goal.</summary>
    public void Soak()
    {
        if (!enabled)
            return;
        if (hasDryOnes)
            PutOnWetShaders();
        // With a goal of 0.15 a call adds 0.0003, so the goal takes about 500 calls. A goal
        // lowered meanwhile does not lower the wetness.
        if (goal > wetness)
            SetWetness(wetness + goal * 0.002f);
    }

    public void Dry()
    {
        // A hundred times as fast as soaking: from 0.15 it falls by 0.03 a call and is at 0 after
        // about five.
        if (enabled)
            SetWetness(Math.Max(0, wetness - goal * 0.2f));
    }

    public void Restore()
    {
        foreach (var wearer in all.Values)
        {
            if (wearer.Dry == null)
                continue;
            wearer.Material.Shader = wearer.Dry;
            wearer.Material.SetTexture(ShaderRegistry.WetTexId, null);
            wearer.Dry = null;
        }

        // Lets the next Soak put the wet shaders on again.
        hasDryOnes = true;
    }

    public void Clear() => all.Clear();

    void PutOnWetShaders()
    {
        hasDryOnes = false;
        foreach (var wearer in all.Values)
        {
            var material = wearer.Material;
            // Passes over materials that are wet already, have no shader, or have no variant that
            // can be found. They are not tried again until the flag is set anew.
            if (wearer.Dry != null || material.Shader is not { } shader || !variants.TryGetValue(shader.Name, out var variant)
                || ShaderRegistry.Current.FindShader(variant, useFallback: false) is not { } wet)
                continue;
            (wearer.Dry, material.Shader) = (shader, wet);
            material.SetTexture(ShaderRegistry.WetTexId, texture);
            // A material that joins in mid-rain starts as wet as the others.
            material.SetFloat(ShaderRegistry.WetAmountId, wetness);
            material.SetFloat(ShaderRegistry.WetFloatId, shine);
        }
    }

    void SetWetness(float value)
    {
        wetness = value;
        foreach (var wearer in all.Values)
            wearer.Material.SetFloat(ShaderRegistry.WetAmountId, wetness);
    }

    sealed class Wearer(Material material)
    {
        public Material Material => material;

        /// <summary>The shader of before, while the material is wet.</summary>
        public Shader? Dry { get; set; }
    }
}
