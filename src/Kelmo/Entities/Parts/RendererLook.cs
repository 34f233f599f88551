using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What an entity has changed on one renderer, to be taken back: copies of its materials, and values that win over
/// those of the shared ones.
/// </summary>
sealed class RendererLook(Renderer renderer)
{
    static readonly int MarkId = Shader.PropertyId("_Mark");

    readonly PropertyBlock block = new();
    Material[] shared = renderer.SharedMaterials;
    Material[]? own;
    Colour? tint;
    float mark;

    public Renderer Renderer => renderer;

    /// <summary>As they are at the moment: perhaps shared ones.</summary>
    public Material[] Materials => own ?? renderer.SharedMaterials;

    /// <summary>Shared with other entities; null when there are several or none.</summary>
    public Material? OnlyMaterial => shared is [var only] ? only.OrNull() : null;

    /// <summary>Before it is tinted. None without <see cref="OnlyMaterial"/>.</summary>
    public Colour? Colour => OnlyMaterial is { } only ? only.GetColour(ShaderRegistry.ColorId) : null;

    /// <summary>How thin the renderer is without materials of its own.</summary>
    public float TintAlpha => tint?.A ?? 1;

    public static void SetAlpha(Material material, float alpha)
    {
        material.Shader = ShaderRegistry.CurrentInstance.GetReplacementShader(material.Shader);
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
        foreach (var material in own)
            EngineObject.DestroyNow(material, assets: true);
        own = null;
        ApplyBlock();
    }

    /// <summary>Stands in for the colour of the shared material; null takes it away.</summary>
    public void SetTint(Colour? colour)
    {
        tint = colour;
        ApplyBlock();
    }

    public void SetMark(float value)
    {
        if (mark == value)
            return;
        mark = value;
        ApplyBlock();
    }

    /// <summary>Blends with what is behind.</summary>
    public void SetAlpha(float alpha)
    {
        foreach (var material in TakeOwnMaterials())
            if (material != null)
                SetAlpha(material, alpha);
    }

    /// <summary>Where possible without materials of its own.</summary>
    public void Thin(float alpha)
    {
        if (Colour is { } colour)
            SetTint(colour with { A = alpha });
        if (own != null || Colour == null)
            SetAlpha(alpha);
    }

    public void Restore()
    {
        if (renderer == null)
            return;
        RestoreMaterials();
        (tint, mark) = (null, 0);
        ApplyBlock();
    }

    /// <summary>The tint would cover that of the renderer's own materials.</summary>
    void ApplyBlock()
    {
        block.Clear();
        if (tint is { } colour && own == null)
            block.SetColour(ShaderRegistry.ColorId, colour);
        if (mark > 0)
            block.SetFloat(MarkId, mark);
        renderer.SetPropertyBlock(block);
    }
}
