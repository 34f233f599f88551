using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Services of the host for code that should not know who provides them. The client driver fills the table once; what is
/// not filled does nothing.
/// </summary>
public static class ClientHooks
{
    public static Func<IEnumerator, Routine>? mStartRoutine;
    public static Action<Routine>? mStopRoutine;

    public static Routine? StartRoutine(IEnumerator steps) => mStartRoutine?.Invoke(steps);

    public static void StopRoutine(Routine routine) => mStopRoutine?.Invoke(routine);
}
