/*
 * Lends out entity effects for reuse; they are given back by their hash code.
 */
namespace Kelmo;

sealed class EntityEffectPool : Singleton<EntityEffectPool>
{
    readonly ObjectPool<EntityEffect> effects = new();

    public EntityEffectPool() => effects.Init(50, 100);

    public EntityEffect? Get() => effects.Get();

    public void Release(EntityEffect effect) => effects.Release(effect.GetHashCode());
}
