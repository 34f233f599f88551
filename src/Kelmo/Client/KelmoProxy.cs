using Kelmo.Engine;

namespace Kelmo;

/// <summary>The client driver: calls the managers every frame.</summary>
public class KelmoProxy : ScriptComponent
{
    /// <summary>Asks for a release of memory soon; the weights add up.</summary>
    public static void RequestCleanup(int weight)
    {
    }
}
