namespace Kelmo;

/// <summary>Keeps what scenes have loaded within bounds.</summary>
public class SceneCacheControl : Singleton<SceneCacheControl>
{
    /// <param name="all">Also those effects that are kept across scenes.</param>
    public void ClearEffectCache(bool all = false) => EffectManager.Current.ClearTemplates(all);

    /// <summary>Once a frame: lets go of copies of models and effects that wait in vain.</summary>
    internal void Update()
    {
        TemplateFactoryManager.Current.ExpireCachedInstances();
        EffectManager.Current.ExpireCaches();
    }
}
