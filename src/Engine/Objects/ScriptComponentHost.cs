using System.Collections;

namespace Kelmo.Engine;

/// <summary>What scripts do not see of a script component.</summary>
public static class ScriptComponentHost
{
    /// <summary>Runs a routine that yields real seconds to wait, or asynchronous operations.</summary>
    public static Routine StartTimedRoutine(this ScriptComponent owner, IEnumerator steps) =>
        Runtime.Current.Routines.Start(owner, steps, countsSeconds: true);
}
