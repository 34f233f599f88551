namespace Kelmo;

/// <summary>What happens when an effect in the scene has played.</summary>
public enum SceneEffectPlayMode
{
    /// <summary>It releases itself.</summary>
    PlayOnceDestroy = 0,

    /// <summary>It hides, and plays again whenever it is shown.</summary>
    PlayOnceHide = 1,

    /// <summary>It repeats until it is released.</summary>
    PlayLoop = 2,

    /// <summary>Nothing.</summary>
    None = 3,
}
