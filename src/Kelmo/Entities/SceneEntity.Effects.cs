namespace Kelmo;

// Effects that the entity carries, by what ends them.
public partial class SceneEntity
{
    readonly List<EntityEffect> animationEffects = [];
    readonly List<EntityEffect> passingEffects = [];
    readonly List<EntityEffect> lastingEffects = [];

    EntityEffect[] AllEffects => [.. animationEffects, .. passingEffects, .. lastingEffects];

    /// <summary>Null when there is nothing to show, or no place for it.</summary>
    public EntityEffect? AddEffect(EffectSpawnParams? parameters)
    {
        if (string.IsNullOrEmpty(parameters?.mEffectName) || StatHelper.EffectsSkipped
            || EntityEffectPool.CurrentInstance.Get() is not { } effect)
            return null;
        if (!effect.Spawn(this, parameters))
        {
            EntityEffectPool.CurrentInstance.Release(effect);
            return null;
        }

        if (ListOf(parameters.mKind) is { } list)
        {
            list.Add(effect);
            return effect;
        }

        // Nobody takes it off the model before the next entity gets that.
        isReusable = false;
        Warn($"it does not keep the effect {parameters.mEffectName}");
        return effect;
    }

    /// <summary>False when the entity has no such effect that ends by itself.</summary>
    public bool RemovePlayOnceEffect(EntityEffect? effect) => Remove(passingEffects, effect);

    /// <summary>False when the entity has no such effect that stays.</summary>
    public bool RemoveStaticEffect(EntityEffect? effect) => Remove(lastingEffects, effect);

    /// <summary>Ends those that belong to the current animation, as the next one does.</summary>
    public void RemoveAnimEffects() => Clear(animationEffects);

    public void RemoveAllEffects()
    {
        Clear(animationEffects);
        Clear(passingEffects);
        Clear(lastingEffects);
    }

    public void SetEffectsHidden(bool hidden)
    {
        foreach (var effect in AllEffects)
            effect.SetHidden(hidden);
    }

    static bool Remove(List<EntityEffect> list, EntityEffect? effect)
    {
        if (effect == null || !list.Remove(effect))
            return false;
        EntityEffectPool.CurrentInstance.Release(effect);
        return true;
    }

    static void Clear(List<EntityEffect> list)
    {
        while (list.Count > 0)
            Remove(list, list[^1]);
    }

    /// <summary>Functions of scripts may add and remove effects meanwhile.</summary>
    static void Update(List<EntityEffect> list)
    {
        for (var i = list.Count - 1; i >= 0; i--)
            if (i < list.Count)
                list[i].Update();
    }

    List<EntityEffect>? ListOf(EffectKind kind) => kind switch
    {
        EffectKind.AnimFx => animationEffects,
        EffectKind.PlayOnceFx => passingEffects,
        EffectKind.StaticFx or EffectKind.None => lastingEffects,
        _ => null,
    };

    void UpdateEffects()
    {
        Update(animationEffects);
        Update(lastingEffects);
        Update(passingEffects);
        for (var i = passingEffects.Count - 1; i >= 0; i--)
            if (passingEffects[i].IsFinished)
                Remove(passingEffects, passingEffects[i]);
    }
}
