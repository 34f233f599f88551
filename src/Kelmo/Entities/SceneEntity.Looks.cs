using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Changes of materials. A model with one main renderer gets copies of its own, which are taken off again; others change
// for good, and end with the entity. Without a model nothing happens.
public partial class SceneEntity
{
    Material[]? sharedMaterials;
    Material[]? ownMaterials;

    /// <summary>The skinned renderer, or the only one that the model has.</summary>
    internal Renderer? MainRenderer =>
        model.SkinnedRenderer is { } skinned ? skinned : model.MeshRenderers is [var only] ? only : null;

    SkinnedMeshRenderer? SkinnedRenderer => IsModelLoaded ? model.SkinnedRenderer : null;

    /// <summary>Null for a model that is not skinned.</summary>
    public Material[]? GetSkinnedInstanceMaterials() =>
        SkinnedRenderer is { } renderer ? OwnMaterialsOf(renderer) : null;

    /// <summary>
    /// A material of a skinned model by a part of its name, as it is at the moment: perhaps a shared one.
    /// </summary>
    public Material? FindInstanceMaterial(string namePart) => SkinnedRenderer is { } renderer
        ? Array.Find(ownMaterials ?? renderer.SharedMaterials, material =>
            material != null && material.Name.Contains(namePart, StringComparison.Ordinal))
        : null;

    /// <summary>Takes the entity's own materials off.</summary>
    public void RestoreMaterials()
    {
        if (ownMaterials == null || MainRenderer is not { } renderer)
            return;
        renderer.SharedMaterials = sharedMaterials!;
        foreach (var material in ownMaterials)
            EngineObject.DestroyNow(material, assets: true);
        ownMaterials = null;
        ApplyBlock(renderer);
    }

    public void SetMaterialColor(string property, Colour value) => SetMaterialColor(Shader.PropertyId(property), value);

    public void SetMaterialColor(int property, Colour value) => Change(material => material.SetColour(property, value));

    public void SetMaterialVector(string property, Vector4 value) =>
        SetMaterialVector(Shader.PropertyId(property), value);

    public void SetMaterialVector(int property, Vector4 value) =>
        Change(material => material.SetVector(property, value));

    public void SetMaterialFloat(string property, float value) => SetMaterialFloat(Shader.PropertyId(property), value);

    public void SetMaterialFloat(int property, float value) => Change(material => material.SetFloat(property, value));

    public void SetMaterialTexture(string property, Texture? value) =>
        SetMaterialTexture(Shader.PropertyId(property), value);

    public void SetMaterialTexture(int property, Texture? value) =>
        Change(material => material.SetTexture(property, value));

    public void SetTextureScaleOffset(string property, Vector2 scale, Vector2 offset) => Change(material =>
    {
        material.SetTextureScale(property, scale);
        material.SetTextureOffset(property, offset);
    });

    public void SetShader(Shader? shader) => Change(material => material.Shader = shader);

    /// <summary>Of the parts that can be hidden alone.</summary>
    public void SetSkinnedShader(Shader? shader)
    {
        if (IsModelLoaded)
            ChangeForGood(model.TaggedSkinnedRenderers, material => material.Shader = shader);
    }

    public bool HasMaterialProperty(string property) => HasMaterialProperty(Shader.PropertyId(property));

    public bool HasMaterialProperty(int property)
    {
        if (!IsModelLoaded)
            return false;
        Renderer[] drawn = model.SkinnedRenderer is { } skinned ? [skinned] : model.MeshRenderers;
        return drawn.SelectMany(static renderer => renderer.SharedMaterials)
            .Any(material => material != null && material.HasProperty(property));
    }

    /// <summary>Blends with what is behind.</summary>
    public void SetAlpha(float alpha) => Change(material => SetAlpha(material, alpha));

    public void SetRenderQueue(int queue) => ChangeQueues(int.MaxValue, _ => queue);

    /// <summary>Leaves renderers alone whose materials are drawn after the limit.</summary>
    public void AddRenderQueue(int delta, int limit = 2500) => ChangeQueues(limit, queue => queue + delta);

    static void SetAlpha(Material material, float alpha)
    {
        material.Shader = ShaderRegistry.CurrentInstance.GetReplacementShader(material.Shader);
        if (material.HasProperty(ShaderRegistry.ColorId))
            material.SetColour(ShaderRegistry.ColorId, material.GetColour(ShaderRegistry.ColorId) with { A = alpha });
    }

    void Change(Action<Material> change)
    {
        if (!IsModelLoaded)
            return;
        if (model.SkinnedRenderer is not { } renderer)
        {
            ChangeForGood(model.MeshRenderers, change);
            return;
        }

        foreach (var material in OwnMaterialsOf(renderer))
            if (material != null)
                change(material);
    }

    void ChangeForGood(IEnumerable<Renderer> renderers, Action<Material> change)
    {
        foreach (var renderer in renderers)
        {
            isReusable = false;
            foreach (var material in renderer.Materials)
                if (material != null)
                    change(material);
        }
    }

    void ChangeQueues(int limit, Func<int, int> change)
    {
        if (!IsModelLoaded)
            return;
        var meant = model.Node!.ComponentsBelow<Renderer>().Where(renderer =>
            Array.TrueForAll(renderer.SharedMaterials, material => material == null || material.RenderQueue <= limit));
        ChangeForGood(meant, material => material.RenderQueue = change(material.RenderQueue));
        SpoilCarried();
    }

    /// <summary>Whatever hangs on the model was changed with it.</summary>
    void SpoilCarried()
    {
        foreach (var effect in AllEffects)
            effect.Spoil();
        foreach (var entity in carried)
        {
            entity.isReusable = false;
            entity.SpoilCarried();
        }
    }

    /// <summary>Copies, made once. A tint that the entity has had without them goes over to them.</summary>
    Material[] OwnMaterialsOf(Renderer renderer)
    {
        if (ownMaterials != null)
            return ownMaterials;
        sharedMaterials = renderer.SharedMaterials;
        ownMaterials = Array.ConvertAll(
            sharedMaterials, static shared => shared == null ? null! : new Material(shared));
        renderer.Materials = ownMaterials;
        if (tint is { } colour)
            ownMaterials[0].SetColour(ShaderRegistry.ColorId, colour);
        ApplyBlock(renderer);
        return ownMaterials;
    }
}
