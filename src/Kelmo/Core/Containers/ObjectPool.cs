/*
 * Reuses plain objects on top of KeyedPool's bookkeeping, adding construction by the parameterless
 * constructor and log messages. Init registers the pool with PoolMonitor, then Start fills it by
 * way of Make. A constructor that throws is logged and becomes null, which Start skips and Get
 * passes on to its caller.
 */
using System.Reflection;

namespace Kelmo;

/// <summary>The pool of plain objects.</summary>
public class ObjectPool<T> : KeyedPool<T> where T : class, new()
{
    public override string PoolTypeName => IsInitialised ? typeof(T).Name : "";

    /// <summary>Once a pool; later calls change nothing and return false. Both counts are at least 1.</summary>
    public bool Init(int initCount, int shrinkPoint)
    {
        if (IsInitialised)
            return false;
        PoolMonitor.Register(this);
        Start(initCount, shrinkPoint);
        return true;
    }

    public void LogStatus() =>
        ClientLog.Info("Pool of {0}: {1} objects, {2} idle.", typeof(T).FullName, TotalObjCount, IdleObjCount);

    protected override T? Make()
    {
        try
        {
            return new T();
        }
        catch (Exception exception)
        {
            LogStatus();
            // new T() can deliver the constructor's exception wrapped, so the inner one is logged
            // as the cause.
            var cause = exception is TargetInvocationException { InnerException: { } inner } ? inner : exception;
            ClientLog.Warning("No new {0}: {1}", typeof(T).FullName, cause.Message);
            return null;
        }
    }

    protected override void OnReleasedTwice(int key) =>
        ClientLog.Warning("Pool of {0}: object {1} was given back twice.", typeof(T).FullName, key);
}
