/*
 * Keeps the calls that scripts ask for by method name and makes the due ones in Run. Cancel only
 * marks entries and Run takes them out after its walk, so a called method may add or cancel calls.
 * Times are game time and stand still while the time scale is 0.
 */
namespace Kelmo.Engine;

/// <summary>Methods to call by name after some game time, once or repeatedly.</summary>
internal sealed class DelayedCalls
{
    readonly List<Call> waiting = [];

    /// <param name="interval">0 calls once.</param>
    public void Add(ScriptComponent owner, string method, double delay, double interval)
    {
        if (!owner.IsAlive)
        {
            EngineLog.Write($"A destroyed {owner.GetType().Name} cannot call {method} later", LogKind.Error);
            return;
        }

        owner.HasCalls = true;
        waiting.Add(new Call(owner, method, interval) { Time = Now + delay });
    }

    public bool IsPending(ScriptComponent owner, string? method)
    {
        foreach (var call in waiting)
            if (call.IsFor(owner, method))
                return true;
        return false;
    }

    public void Cancel(ScriptComponent owner, string? method)
    {
        foreach (var call in waiting)
            if (call.IsFor(owner, method))
                call.IsOver = true;
    }

    public void Run()
    {
        // Calls added by a called method lie beyond this count and wait for the next run, even
        // without delay.
        var count = waiting.Count;
        for (var i = 0; i < count; i++)
        {
            var call = waiting[i];
            if (call.IsOver || !FrameClock.HasCome(call.Time, Now))
                continue;
            // Settled before the call, so that the method can cancel its own repetition. Due at
            // 1.0 with interval 0.5, a call at time 2.2 is made once and stays due at 1.5 for the
            // next run.
            if (call.Interval > 0)
                call.Time += call.Interval;
            else
                call.IsOver = true;
            // False means a missing method; one that throws is logged and keeps repeating.
            if (!Messages.Deliver(call.Owner, call.Method, Messages.NoArgument))
            {
                EngineLog.Write($"{call.Owner} has no method {call.Method} to call", LogKind.Error);
                call.IsOver = true;
            }
        }

        waiting.RemoveAll(static call => call.IsOver);
    }

    static double Now => Runtime.Current.Clock.GameTime;

    sealed class Call(ScriptComponent owner, string method, double interval)
    {
        public ScriptComponent Owner => owner;
        public string Method => method;
        public double Interval => interval;
        public double Time { get; set; }
        public bool IsOver { get; set; }

        public bool IsFor(ScriptComponent target, string? name) =>
            !IsOver && ReferenceEquals(owner, target) && (name == null || name == method);
    }
}
