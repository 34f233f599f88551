namespace Kelmo;

/// <summary>All entities of the scene.</summary>
public class EntityManager : Singleton<EntityManager>
{
    /// <summary>Once a frame.</summary>
    internal void UpdateAll()
    {
    }

    /// <summary>Late in each frame: tells scripts which entities have become ready.</summary>
    internal void FlushReadyCallbacks()
    {
    }

    internal void LoadModelManifest()
    {
    }
}
