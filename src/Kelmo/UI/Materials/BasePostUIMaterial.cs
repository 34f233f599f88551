using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Gives the graphic beside it a special material, which all components of one class share: what is set through one of
/// them shows on all. The first one's own values are those that it begins with.
/// </summary>
public class BasePostUIMaterial : BasePostMaterial
{
    static readonly ClientValue<Dictionary<Type, Material>> materials = new(static () => []);

    // Both go into copies: else the copy of a picture that has its usual look back would begin with the effect.
    [Stored]
    MaskableGraphic? graphic;

    [Stored]
    bool hasBegun;

    /// <summary>None until a component of this class is on a graphic.</summary>
    private protected Material? Shared => materials.Value.GetValueOrDefault(GetType()).OrNull();

    /// <summary>Without folder and ending; the shader's own name is "UI/" and this. None for no effect.</summary>
    private protected virtual string? ShaderFile => null;

    /// <summary>
    /// How far the effect mixes pixels of the picture, in units of the canvas. Below 0 it looks at single pixels only.
    /// </summary>
    private protected virtual float Reach => -1;

    /// <summary>Off, the graphic has its usual look.</summary>
    public void SetEnabled(bool on)
    {
        // On an object that was never shown they would begin only later, and undo what is said now.
        foreach (var effect in SceneObject.Components<BasePostUIMaterial>())
            effect.Begin();
        if (on)
            Apply();
        else
            Withdraw();
    }

    private protected virtual void Fill(Material material)
    {
    }

    protected override void OnCreated() => Begin();

    protected override void OnEnded() => Withdraw();

    void Begin()
    {
        if (hasBegun)
            return;
        hasBegun = true;
        Apply();
    }

    void Apply()
    {
        graphic = SceneObject.FindComponent<MaskableGraphic>();
        var material = Shared;
        if (material == null)
            material = graphic == null ? null : Make();
        else if (material.Shader.IfCurrent() == null)
            material.Shader = FindShader();
        if (graphic == null || material == null)
            return;
        graphic.Material = material;
        if (Reach >= 0)
            PictureArea.Mark(graphic, material, Reach);
    }

    void Withdraw()
    {
        // Somebody else may have given it another material since.
        if (graphic != null && Shared is { } material && graphic.Material == material)
            graphic.Material = graphic.FindComponent<TextOutline>().OrNull()?.Material;
    }

    Material? Make()
    {
        if (ShaderFile == null)
            return null;
        var shader = FindShader();
        if (!shader.IsSupported)
            return null;
        var material = new Material(shader).ForAll();
        Fill(material);
        return materials.Value[GetType()] = material;
    }

    Shader FindShader() => ShaderRegistry.Current.FindOwn("UI/" + ShaderFile, ShaderFile + ".shader");
}
