namespace Kelmo;

// Effects that the entity carries, by what ends them.
public partial class SceneEntity
{
    /// <summary>Null when there is nothing to show, or no place for it.</summary>
    public EntityEffect? AddEffect(EffectSpawnParams? parameters) =>
        string.IsNullOrEmpty(parameters?.mEffectName) || StatHelper.EffectsSkipped
            ? null
            : Use<EntityEffects>().Add(parameters);

    /// <summary>False when the entity has no such effect that ends by itself.</summary>
    public bool RemovePlayOnceEffect(EntityEffect? effect) => Find<EntityEffects>()?.RemovePassing(effect) == true;

    /// <summary>False when the entity has no such effect that stays.</summary>
    public bool RemoveStaticEffect(EntityEffect? effect) => Find<EntityEffects>()?.RemoveLasting(effect) == true;

    /// <summary>Ends those that belong to the current animation, as the next one does.</summary>
    public void RemoveAnimEffects() => Find<EntityEffects>()?.RemoveThoseOfAnimation();

    public void RemoveAllEffects()
    {
        DestroyGenGuLight();
        Find<EntityEffects>()?.RemoveAll();
    }

    public void SetEffectsHidden(bool hidden) => Find<EntityEffects>()?.SetHidden(hidden);
}
