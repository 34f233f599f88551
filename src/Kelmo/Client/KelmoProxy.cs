using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The client driver: calls the managers every frame.</summary>
public class KelmoProxy : ScriptComponent
{
    static KelmoProxy? instance;

    /// <summary>Lives as long as the game.</summary>
    static KelmoProxy Driver
    {
        get
        {
            if (instance == null)
            {
                var holder = new SceneObject("KelmoProxy");
                EngineObject.Keep(holder);
                instance = holder.AddComponent<KelmoProxy>();
            }

            return instance;
        }
    }

    /// <summary>Asks for a release of memory soon; the weights add up.</summary>
    public static void RequestCleanup(int weight)
    {
    }

    public static new Routine StartRoutine(IEnumerator steps) => ((ScriptComponent)Driver).StartRoutine(steps);

    public static new void StopRoutine(Routine routine) => ((ScriptComponent)Driver).StopRoutine(routine);

    /// <summary>For steps that wait for asynchronous operations or real seconds.</summary>
    public static Routine RunTimedRoutine(IEnumerator steps) => Driver.StartTimedRoutine(steps);
}
