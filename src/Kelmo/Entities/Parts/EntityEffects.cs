/*
 * Keeps the effects that an entity carries in three lists, chosen by the kind each was spawned
 * with. Effects come from the shared pool and go back to it when they are removed from their list.
 * Each frame updates the listed effects and then drops the passing ones that are finished; the
 * others stay until they are removed by a call or the entity ends.
 */
namespace Kelmo;

/// <summary>Effects that an entity carries, by what ends them.</summary>
sealed class EntityEffects : EntityPart
{
    readonly List<EntityEffect> ofAnimation = [];
    readonly List<EntityEffect> passing = [];
    readonly List<EntityEffect> lasting = [];

    /// <summary>
    /// A new array each time, so a loop over it survives effects being added or removed meanwhile.
    /// </summary>
    public EntityEffect[] All => [.. ofAnimation, .. passing, .. lasting];

    /// <summary>Null when there is nothing to show, or no place for it.</summary>
    public EntityEffect? Add(EffectSpawnParams parameters)
    {
        if (EntityEffectPool.Current.Get() is not { } effect)
            return null;
        // An effect that fails to spawn goes straight back to the pool and never enters a list.
        if (!effect.Spawn(Entity, parameters))
        {
            EntityEffectPool.Current.Release(effect);
            return null;
        }

        if (ListOf(parameters.mKind) is { } list)
            list.Add(effect);
        else
            Entity.Warn($"it does not keep the effect {parameters.mEffectName}");
        return effect;
    }

    public bool RemovePassing(EntityEffect? effect) => Remove(passing, effect);

    public bool RemoveLasting(EntityEffect? effect) => Remove(lasting, effect);

    public void RemoveThoseOfAnimation() => Clear(ofAnimation);

    public void RemoveAll()
    {
        Clear(ofAnimation);
        Clear(passing);
        Clear(lasting);
    }

    public void SetHidden(bool hidden)
    {
        foreach (var effect in All)
            effect.SetHidden(hidden);
    }

    public override void OnFrame()
    {
        Update(ofAnimation);
        Update(lasting);
        Update(passing);
        // Backwards, so that a removal does not shift those still to be checked.
        for (var i = passing.Count - 1; i >= 0; i--)
            if (passing[i].IsFinished)
                Remove(passing, passing[i]);
    }

    /// <summary>Animations have moved the bones since.</summary>
    public override void OnLate()
    {
        ofAnimation.ForEach(static effect => effect.TurnBack());
        passing.ForEach(static effect => effect.TurnBack());
        lasting.ForEach(static effect => effect.TurnBack());
    }

    /// <summary>A model without main renderer is switched off whole; effects beside it stay.</summary>
    public override void OnHidden(bool hidden)
    {
        if (!hidden || Model.MainRenderer != null)
            SetHidden(hidden);
    }

    public override void OnEnd() => RemoveAll();

    /// <summary>
    /// Releases only what the list still held, so removing an effect twice gives false and does not
    /// release it again.
    /// </summary>
    static bool Remove(List<EntityEffect> list, EntityEffect? effect)
    {
        if (effect == null || !list.Remove(effect))
            return false;
        EntityEffectPool.Current.Release(effect);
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
        // The count is checked again at each step: if the update at index 2 of three leaves one
        // effect, index 1 is skipped and index 0 still runs.
        for (var i = list.Count - 1; i >= 0; i--)
            if (i < list.Count)
                list[i].Update();
    }

    /// <summary>
    /// Null makes the caller warn instead of keeping the effect.
    /// </summary>
    List<EntityEffect>? ListOf(EffectKind kind) => kind switch
    {
        EffectKind.AnimFx => ofAnimation,
        EffectKind.PlayOnceFx => passing,
        EffectKind.StaticFx or EffectKind.None => lasting,
        _ => null,
    };
}
