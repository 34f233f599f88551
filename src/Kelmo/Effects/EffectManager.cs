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
}
