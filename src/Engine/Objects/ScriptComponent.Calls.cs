using System.Collections;

namespace Kelmo.Engine;

public partial class ScriptComponent
{
    /// <summary>For the immediate-mode GUI: whether the component takes part in its layout step.</summary>
    public bool UseGuiLayout { get; set; } = true;

    public static void Log(object? value) => EngineLog.Write(value?.ToString() ?? "null");

    public bool IsCallPending() => Runtime.Current.Calls.IsPending(this, null);

    public bool IsCallPending(string method) => Runtime.Current.Calls.IsPending(this, method);

    public void CancelCalls() => Runtime.Current.Calls.Cancel(this, null);

    public void CancelCalls(string method) => Runtime.Current.Calls.Cancel(this, method);

    /// <summary>Calls a method by name after some game seconds.</summary>
    public void CallLater(string method, float delay) => Runtime.Current.Calls.Add(this, method, delay, 0);

    public void CallRepeatedly(string method, float delay, float interval)
    {
        if (!(interval > 0))
            throw new ArgumentOutOfRangeException(nameof(interval), interval, "a repeated call needs time between the calls");
        Runtime.Current.Calls.Add(this, method, delay, interval);
    }

    /// <summary>Runs a method that returns an enumerator.</summary>
    public Routine StartRoutine(string method) => StartNamed(method, Messages.NoArgument);

    /// <summary>Runs the first step at once, the others after the frame callbacks while the object is active.</summary>
    public Routine StartRoutine(IEnumerator steps) => Runtime.Current.Routines.Start(this, steps);

    public Routine StartRoutine(string method, object? argument) => StartNamed(method, argument);

    public void StopRoutine(IEnumerator steps) => Runtime.Current.Routines.Stop(this, steps);

    public void StopRoutine(Routine routine) => routine.Stop();

    public void StopRoutine(string method) => Runtime.Current.Routines.Stop(this, method);

    public void StopAllRoutines() => Runtime.Current.Routines.StopAll(this);

    Routine StartNamed(string method, object? argument)
    {
        if (!Messages.TryFind(this, method, out var found) || !typeof(IEnumerator).IsAssignableFrom(found.ReturnType))
            throw new ArgumentException($"{GetType().Name} has no routine {method}");
        return Runtime.Current.Routines.Start(this, (IEnumerator)Messages.Invoke(this, found, argument)!, method);
    }
}
