using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Changes of materials. A skinned model gets copies of its own, which are taken off again; others change for good, and
/// end with the entity.
/// </summary>
sealed class EntityLooks : EntityPart
{
    readonly List<RendererLook> changed = [];

    /// <summary>How thin the entity was made last.</summary>
    public float Alpha { get; private set; } = 1;

    public RendererLook Of(Renderer renderer)
    {
        for (var i = 0; i < changed.Count; i++)
            if (changed[i].Renderer == renderer)
                return changed[i];
        var look = new RendererLook(renderer);
        changed.Add(look);
        return look;
    }

    public void Change(Action<Material> change)
    {
        if (Entity.Skin is { } skin)
            Change(Of(skin).TakeOwnMaterials(), change);
        else
            ChangeForGood(Model.MeshRenderers, change);
    }

    public static void ChangeForGood(IEnumerable<Renderer> renderers, Action<Material> change)
    {
        foreach (var renderer in renderers)
            Change(renderer.Materials, change);
    }

    /// <summary>Armour, cape and shadow become as thin as the body.</summary>
    public void SetAlpha(float alpha)
    {
        if (Entity.Skin is { } skin)
        {
            Of(skin).SetAlpha(alpha);
            foreach (var part in Model.TaggedSkinnedRenderers)
                Of(part).SetAlpha(alpha);
        }
        else
        {
            Change(material => RendererLook.SetAlpha(material, alpha));
        }

        SpreadAlpha(alpha);
    }

    /// <summary>Where possible without materials of its own.</summary>
    public void Thin(float alpha)
    {
        if (Entity.Skin is not { } skin)
        {
            SetAlpha(alpha);
            return;
        }

        Of(skin).Thin(alpha);
        foreach (var part in Model.TaggedSkinnedRenderers)
            Of(part).Thin(alpha);
        SpreadAlpha(alpha);
    }

    /// <summary>Takes the entity's own materials off.</summary>
    public void RestoreMaterials()
    {
        foreach (var look in changed)
            look.RestoreMaterials();
        SpreadAlpha(Entity.Skin is { } skin ? Of(skin).TintAlpha : Alpha);
    }

    public override void OnModelLeaves()
    {
        foreach (var look in changed)
            look.Restore();
        changed.Clear();
    }

    static void Change(Material[] materials, Action<Material> change)
    {
        foreach (var material in materials)
            if (material != null)
                change(material);
    }

    void SpreadAlpha(float alpha)
    {
        Alpha = alpha;
        Entity.Tell(static (part, thin) => part.OnThinned(thin), alpha);
    }
}
