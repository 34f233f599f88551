using Kelmo.Engine;

namespace Kelmo;

// What is seen of the model.
public partial class SceneEntity
{
    internal bool IsHidden => Find<EntityVisibility>() is { IsHidden: true };

    public void SetHidden(bool hidden)
    {
        if (Model.IsEmpty)
            Warn("without a model it cannot be hidden");
        else
            Use<EntityVisibility>().SetHidden(hidden);
    }

    /// <summary>Of the parts that can be hidden alone.</summary>
    public void SetSkinnedRenderersHidden(bool hidden) => Use<EntityVisibility>().SetTaggedHidden(hidden);

    /// <summary>Switches everything else below the model off, also what holds the object.</summary>
    public void ShowOnlyChild(string name)
    {
        if (Model.Root is { } root)
            ShowOnly(name, root);
    }

    public void SetUpdateWhenOffscreen(bool on)
    {
        if (NeedsSkin() is { } renderer)
            renderer.UpdateWhenOffscreen = on;
    }

    /// <summary>The number of bones that move a vertex; 0 leaves it to the quality level.</summary>
    public void SetSkinQuality(int quality)
    {
        if (NeedsSkin() is { } renderer)
            renderer.BonesPerVertex = quality;
    }

    /// <summary>
    /// Thins a skinned model out, where possible without materials of its own; others as <see cref="SetAlpha(float)"/>.
    /// </summary>
    public void SetAlphaByPropertyBlock(float alpha)
    {
        if (IsModelLoaded)
            Use<EntityLooks>().Thin(alpha);
    }

    /// <summary>Lets the mark of a monster grow, in seconds; 0 takes it away.</summary>
    public void SetTimedShaderFloat(float duration) => Use<GrowingMark>().Grow(duration);

    public void SetLayer(int layer)
    {
        if (NeedsModel())
            Model.SetLayer(layer);
    }

    public void SetLayerSkippingMarked(int layer)
    {
        if (NeedsModel())
            Model.SetLayerSkippingMarked(layer);
    }

    /// <summary>Null for a class that does not exist.</summary>
    /// <param name="recreate">Takes a new one when there is one already, which is switched on otherwise.</param>
    public Component? AddComponentByName(string typeName, bool recreate)
    {
        if (!NeedsModel())
            return null;
        var type = ComponentType.TypeNamed(typeName) ?? ComponentType.TypeNamed("Kelmo." + typeName);
        if (type == null)
            return null;
        var present = Model.Node!.FindComponent(type);
        if (present != null && !recreate)
        {
            if (present is SwitchableComponent switchable)
                switchable.Enabled = true;
            return present;
        }

        EngineObject.Destroy(present);
        return Model.Node.AddComponent(type);
    }

    /// <summary>What hangs below a part that is off needs no change; it may belong to others.</summary>
    static void ShowOnly(string name, Transform parent)
    {
        for (var i = 0; i < parent.ChildCount; i++)
        {
            var child = parent.GetChild(i);
            if (child.Name == name)
                ShowOnly(name, child);
            else
                child.SceneObject.SetActive(false);
        }
    }

    SkinnedMeshRenderer? NeedsSkin()
    {
        if (Skin == null)
            Warn("its model has no skin");
        return Skin;
    }
}
