using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Changes of materials. A skinned model gets copies of its own, which are taken off again; others change for good, and
/// end with the entity.
/// </summary>
sealed class EntityLooks : EntityPart
{
    readonly List<RendererLook> changed = [];
    readonly List<RendererLook> whole = [];

    /// <summary>How thin the entity was made last.</summary>
    public float Alpha { get; private set; } = 1;

    /// <summary>
    /// The main mesh first, then all others of the body: who shines, shines all over. Empty without a main one.
    /// </summary>
    public List<RendererLook> Whole
    {
        get
        {
            if (whole.Count > 0 || !Entity.IsModelLoaded || Model.MainRenderer is not { } body)
                return whole;
            whole.Add(Of(body));
            foreach (var part in Model.OwnRenderers)
                if (part != body)
                    whole.Add(Of(part));
            return whole;
        }
    }

    /// <summary>Its material knows how bright it is.</summary>
    public bool CanShine => Whole is [var body, ..] && body.HasProperty(ShaderRegistry.BrightnessId);

    public RendererLook Of(Renderer renderer)
    {
        for (var i = 0; i < changed.Count; i++)
            if (changed[i].Renderer == renderer)
                return changed[i];
        var look = new RendererLook(renderer)
        {
            IsDetail = Model.IsDetail(renderer), IsGlow = Model.IsGlow(renderer), Body = Model.MainRenderer,
        };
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

    public void SetBrightness(float? brightness)
    {
        foreach (var look in Whole)
            look.Veil = look.Veil with { Brightness = brightness };
    }

    public void SetGlow(Colour? colour, float strength)
    {
        foreach (var look in Whole)
            look.Veil = look.Veil with { Glow = colour, GlowStrength = strength };
    }

    public void SetTint(Colour? colour)
    {
        foreach (var look in Whole)
            look.Veil = look.Veil with { Tint = colour };
    }

    /// <summary>All of the body and its shadow.</summary>
    public void SetAlpha(float alpha)
    {
        if (Entity.Skin == null)
            Change(material => RendererLook.SetAlpha(material, alpha));
        else
            foreach (var look in Whole)
                look.SetAlpha(alpha);
        SpreadAlpha(alpha);
    }

    /// <summary>Where possible without materials of its own.</summary>
    public void Thin(float alpha)
    {
        if (Entity.Skin == null)
        {
            SetAlpha(alpha);
            return;
        }

        foreach (var look in Whole)
            look.Thin(alpha);
        SpreadAlpha(alpha);
    }

    /// <summary>Takes the entity's own materials off.</summary>
    public void RestoreMaterials()
    {
        foreach (var look in changed)
            look.RestoreMaterials();
        SpreadAlpha(Entity.Skin is { } skin ? Of(skin).TintAlpha : Alpha);
    }

    /// <summary>Lets shadow and outline be as thin as the body.</summary>
    public void SpreadAlpha(float alpha)
    {
        Alpha = alpha;
        Entity.Tell(static (part, thin) => part.OnThinned(thin), alpha);
    }

    public override void OnModelLeaves()
    {
        foreach (var look in changed)
            look.Restore();
        changed.Clear();
        whole.Clear();
    }

    static void Change(Material[] materials, Action<Material> change)
    {
        foreach (var material in materials)
            if (material != null)
                change(material);
    }
}
