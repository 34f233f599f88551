namespace Kelmo;

/// <summary>Where scripts get effects for the scene.</summary>
public class SceneEffectPool : Singleton<SceneEffectPool>
{
    readonly ObjectPool<SceneEffect> effects = new();

    public SceneEffectPool() => effects.Init(10, 10);

    internal int IdleCount => effects.IdleObjCount;

    public SceneEffect? Get() => effects.Get();

    /// <summary>For a handle that has nothing to show; others go with <see cref="SceneEffect.Release"/>.</summary>
    public void Release(SceneEffect effect)
    {
        // Scripts also make handles of their own.
        var key = effect.GetHashCode();
        if (effects.Find(key) == effect)
            effects.Release(key);
    }
}
