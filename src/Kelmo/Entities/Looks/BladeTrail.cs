/*
 * Makes a ribbon of light on the first Start and keeps it until the model leaves. Stop only ends
 * its growth, so a later Start lets the same ribbon grow on.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A band of light that the blade in an entity's right hand draws through the air.</summary>
sealed class BladeTrail : EntityPart
{
    const string Hand = "bind_hand_r";
    const string Tip = "trail";
    const string Picture = "effect/blade_trail.tex";
    const string ShaderName = "Effect/Trail";

    static readonly Colour light = new(0.8f, 0.9f, 1, 0.5f);

    BladeRibbon? ribbon;

    public void Start()
    {
        // A failed attempt leaves this null, so the next Start tries, and warns, again.
        if (ribbon == null)
            ribbon = Make();
        if (ribbon == null)
            return;
        ribbon.IsGrowing = true;
        // The entity may have been hidden before there was a ribbon to tell, so its state is
        // applied here.
        OnHidden(Entity.IsHidden);
    }

    /// <summary>What is there fades.</summary>
    public void Stop()
    {
        if (ribbon != null)
            ribbon.IsGrowing = false;
    }

    public override void OnHidden(bool hidden) => ribbon.OrNull()?.SceneObject.SetActive(!hidden);

    public override void OnModelLeaves()
    {
        if (ribbon != null)
            EngineObject.DestroyNow(ribbon.SceneObject);
        // The ribbon follows bones of the model that leaves; with null here, the next Start makes
        // one for the new model.
        ribbon = null;
    }

    /// <summary>Null, after a warning, for who has no hand.</summary>
    BladeRibbon? Make()
    {
        var texture = BundleAssetHelper.LoadTexture(Picture + PackageLayout.BundleExtension);
        if (texture == null || Model.FindBone(Hand) is not { } hand)
        {
            Entity.Warn($"it has no {(texture == null ? Picture : Hand)} for the trail of a blade");
            return null;
        }

        var holder = new SceneObject("Trail of a blade") { Layer = GameDefines.Current.LayerEntityEffect };
        holder.Transform.SetParent(ObjectParkingRoots.Current.EntityModelRoot);
        var made = holder.AddComponent<BladeRibbon>();
        var shader = ShaderRegistry.Current.FindShader(ShaderName)!;
        // Unlike the hand, the tip is no condition: a model without that bone still gets a ribbon.
        made.Follow(hand, Model.FindBone(Tip), new Material(shader) { MainTexture = texture, Colour = light });
        return made;
    }
}
