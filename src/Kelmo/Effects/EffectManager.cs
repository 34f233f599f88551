namespace Kelmo;

/// <summary>Plays effects in the scene and on entities.</summary>
public class EffectManager : Singleton<EffectManager>
{
    /// <summary>Once a frame.</summary>
    internal void Update(float time)
    {
    }

    /// <summary>What each effect needs besides its own bundle.</summary>
    internal void LoadEffectConfig()
    {
    }

    /// <summary>Names of the bundles that an effect needs; none for an unknown one.</summary>
    internal string[] GetBundleDependencies(string effect) => [];

    /// <summary>Lets go of the effects that belong to the scene, or of all.</summary>
    internal void ClearTemplates(bool all)
    {
    }

    /// <summary>Once a frame: lets go of copies that wait in vain.</summary>
    internal void ExpireCaches()
    {
    }

    internal void ReleaseUnusedTextures()
    {
    }
}
