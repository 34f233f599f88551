namespace Kelmo;

/// <summary>Keeps what scenes have loaded within bounds.</summary>
public class SceneCacheControl : Singleton<SceneCacheControl>
{
    /// <summary>Once a frame: lets go of copies of models and effects that wait in vain.</summary>
    internal void Update()
    {
    }
}
