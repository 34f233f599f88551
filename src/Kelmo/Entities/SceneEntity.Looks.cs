using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Changes of materials, for as long as the entity has its model.
public partial class SceneEntity
{
    /// <summary>Null for a model that is not skinned.</summary>
    public Material[]? GetSkinnedInstanceMaterials() =>
        Skin is { } skin ? Use<EntityLooks>().Of(skin).TakeOwnMaterials() : null;

    /// <summary>
    /// A material of a skinned model by a part of its name, as it is at the moment: perhaps a shared one.
    /// </summary>
    public Material? FindInstanceMaterial(string namePart) => Skin is { } skin
        ? Array.Find(Use<EntityLooks>().Of(skin).Materials, material =>
            material != null && material.Name.Contains(namePart, StringComparison.Ordinal))
        : null;

    /// <summary>Takes the entity's own materials off.</summary>
    public void RestoreMaterials() => Find<EntityLooks>()?.RestoreMaterials();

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
            EntityLooks.ChangeForGood(Model.TaggedSkinnedRenderers, material => material.Shader = shader);
    }

    public bool HasMaterialProperty(string property) => HasMaterialProperty(Shader.PropertyId(property));

    public bool HasMaterialProperty(int property) => IsModelLoaded && Model.DrawnRenderers
        .SelectMany(static renderer => renderer.SharedMaterials)
        .Any(material => material != null && material.HasProperty(property));

    /// <summary>Blends with what is behind.</summary>
    public void SetAlpha(float alpha)
    {
        if (IsModelLoaded)
            Use<EntityLooks>().SetAlpha(alpha);
    }

    public void SetRenderQueue(int queue) => ChangeQueues(int.MaxValue, _ => queue);

    /// <summary>Leaves renderers alone whose materials are drawn after the limit.</summary>
    public void AddRenderQueue(int delta, int limit = 2500) => ChangeQueues(limit, queue => queue + delta);

    /// <summary>What is brighter than the threshold glows, in the picture of a model that has a camera of its own.</summary>
    public void SetCameraBloom(float value = 1)
    {
        if (Model.Node.OrNull()?.FindComponentBelow<Camera>(inactive: true) is { } camera)
            camera.SceneObject.FindOrAdd<BloomEffectSec>().Threshold = value;
    }

    void Change(Action<Material> change)
    {
        if (IsModelLoaded)
            Use<EntityLooks>().Change(change);
    }

    /// <summary>Also of what hangs on the model.</summary>
    void ChangeQueues(int limit, Func<int, int> change)
    {
        if (!IsModelLoaded)
            return;
        var meant = Model.Node!.ComponentsBelow<Renderer>().Where(renderer =>
            Array.TrueForAll(renderer.SharedMaterials, material => material == null || material.RenderQueue <= limit));
        EntityLooks.ChangeForGood(meant, material => material.RenderQueue = change(material.RenderQueue));
    }
}
