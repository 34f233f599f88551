using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What an entity has changed on one renderer, to be taken back: copies of its materials, and values that win over
/// those of the shared ones.
/// </summary>
sealed class RendererLook(Renderer renderer)
{
    static readonly int markId = Shader.PropertyId("_Mark");

    readonly PropertyBlock block = new();
    Material[] shared = renderer.SharedMaterials;
    Material[]? own;
    Colour? tint;

    public Renderer Renderer => renderer;

    /// <summary>A part that stays as clear as its materials are by themselves, such as a visor of glass.</summary>
    public bool IsDetail { get; init; }

    /// <summary>A part that only shines. It keeps its shader: any other would make it solid.</summary>
    public bool IsGlow { get; init; }

    /// <summary>What it is a part of, or itself.</summary>
    public Renderer? Body { get; init; }

    /// <summary>Halos, flames and glass do while the body crumbles: in its other material they would become solid.</summary>
    public bool Fades => IsGlow || IsDetail && OnlyMaterial.OrNull()?.Shader is { IsClear: true };

    /// <summary>Also while the renderer has materials of its own.</summary>
    public Veil Veil
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            ApplyBlock();
        }
    }

    /// <summary>As they are at the moment: perhaps shared ones.</summary>
    public Material[] Materials => own ?? renderer.SharedMaterials;

    /// <summary>Shared with other entities; null when there are several or none.</summary>
    public Material? OnlyMaterial => shared.Length == 1 ? FirstShared : null;

    /// <summary>Before it is tinted. None without <see cref="OnlyMaterial"/>.</summary>
    public Colour? Colour => OnlyMaterial is { } only ? only.GetColour(ShaderRegistry.ColorId) : null;

    /// <summary>How thin the renderer is without materials of its own.</summary>
    public float TintAlpha => tint?.A ?? AlphaOf(FirstShared);

    /// <summary>Scripts may have changed it since the look began, as when they dye a hat.</summary>
    Material? FirstShared => (own == null ? renderer.SharedMaterial : shared.FirstOrDefault()).OrNull();

    float Alpha => own is [{ } first, ..] ? first.GetColour(ShaderRegistry.ColorId).A : TintAlpha;

    /// <summary>From 1 to 0, crumbled away. Who is whole may still wear the material in which he came.</summary>
    public static float LeftOf(Renderer? body)
    {
        var (material, amount) = (body.OrNull()?.SharedMaterial, ShaderRegistry.DissolveAmountId);
        return material != null && material.HasProperty(amount) ? Math.Clamp(1 - material.GetFloat(amount), 0, 1) : 1;
    }

    public static void SetAlpha(Material material, float alpha)
    {
        material.Shader = ShaderRegistry.Current.GetReplacementShader(material.Shader);
        if (material.HasProperty(ShaderRegistry.ColorId))
            material.SetColour(ShaderRegistry.ColorId, material.GetColour(ShaderRegistry.ColorId) with { A = alpha });
    }

    /// <summary>Copies, made once. A tint that the renderer has had without them goes over to them.</summary>
    public Material[] TakeOwnMaterials()
    {
        if (own != null)
            return own;
        shared = renderer.SharedMaterials;
        own = Array.ConvertAll(shared, static material => material == null ? null! : new Material(material));
        renderer.Materials = own;
        if (tint is { } colour)
            own[0].SetColour(ShaderRegistry.ColorId, colour);
        ApplyBlock();
        return own;
    }

    public void RestoreMaterials()
    {
        if (own == null)
            return;
        renderer.SharedMaterials = shared;
        End(own);
        own = null;
        ApplyBlock();
    }

    /// <summary>Stands in for the colour of the shared material; null takes it away.</summary>
    public void SetTint(Colour? colour)
    {
        tint = colour;
        ApplyBlock();
    }

    /// <summary>Of the first material.</summary>
    public bool HasProperty(int id) => Materials is [{ } first, ..] && first.HasProperty(id);

    /// <summary>Materials of its own like the given one, with the pictures of those that it has now.</summary>
    public Material[] Wear(Material source)
    {
        var before = TakeOwnMaterials();
        own = Array.ConvertAll(before, material => new Material(source) { MainTexture = material.OrNull()?.MainTexture });
        renderer.Materials = own;
        End(before);
        ApplyBlock();
        return own;
    }

    public void SetShader(Shader? shader)
    {
        if (IsGlow)
            return;
        foreach (var material in TakeOwnMaterials())
            if (material != null)
                material.Shader = shader;
    }

    /// <summary>Blends with what is behind. What has gone with the body stays so.</summary>
    public void SetAlpha(float alpha)
    {
        var materials = TakeOwnMaterials();
        var left = Fades ? LeftOf(Body) : 1;
        for (var i = 0; i < materials.Length; i++)
            if (materials[i] != null)
                SetAlpha(materials[i], alpha * left * AlphaOf(shared[i]));
        ApplyBlock();
    }

    /// <summary>
    /// Where possible without materials of its own. Who is whole again has no tint, which would cover later changes.
    /// </summary>
    public void Thin(float alpha)
    {
        if (Colour is { } colour)
        {
            var thin = colour with { A = alpha * AlphaOf(OnlyMaterial) };
            SetTint(thin == colour ? null : thin);
        }

        if (own != null || Colour == null)
            SetAlpha(alpha);
    }

    public void Restore()
    {
        RestoreMaterials();
        (tint, Veil) = (null, default);
        ApplyBlock();
    }

    static void End(Material[] materials)
    {
        foreach (var material in materials)
            EngineObject.DestroyNow(material, assets: true);
    }

    /// <summary>How clear a shared material is by itself.</summary>
    float AlphaOf(Material? material) => IsDetail && material != null ? material.GetColour(ShaderRegistry.ColorId).A : 1;

    /// <summary>The renderer's own tint would cover that of its own materials.</summary>
    void ApplyBlock()
    {
        block.Clear();
        if (Veil.Tint is { } veil)
            block.SetColour(ShaderRegistry.ColorId, veil with { A = veil.A * Alpha });
        else if (tint is { } colour && own == null)
            block.SetColour(ShaderRegistry.ColorId, colour);
        if (Veil.Mark is { } mark)
            block.SetFloat(markId, mark);
        if (Veil.Brightness is { } brightness)
            block.SetFloat(ShaderRegistry.BrightnessId, brightness);
        if (Veil.Glow is { } glow)
        {
            block.SetColour(ShaderRegistry.FlashColorId, glow);
            block.SetFloat(ShaderRegistry.FlashFloatId, Veil.GlowStrength);
        }

        renderer.SetPropertyBlock(block);
    }
}
