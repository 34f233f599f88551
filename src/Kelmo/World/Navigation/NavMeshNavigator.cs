namespace Kelmo;

/// <summary>Finds paths on the scene's walkable surface.</summary>
public class NavMeshNavigator : Singleton<NavMeshNavigator>
{
    /// <summary>Paths have at most so many corners.</summary>
    internal void Init(int cornerCapacity)
    {
    }

    internal void Stop()
    {
    }
}
