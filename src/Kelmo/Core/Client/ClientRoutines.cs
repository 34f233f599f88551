using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Runs routines for everybody who has no component: they go on through every change of scene.</summary>
public sealed class ClientRoutines : ScriptComponent
{
    static ClientRoutines Runner => ClientParts.Component<ClientRoutines>();

    public static Routine Start(IEnumerator steps) => Runner.StartRoutine(steps);

    /// <summary>For steps that wait for asynchronous operations or real seconds.</summary>
    public static Routine StartTimed(IEnumerator steps) => Runner.StartTimedRoutine(steps);

    public static void Stop(Routine routine) => Runner.StopRoutine(routine);
}
