namespace Kelmo.Engine;

/// <summary>Runs one callback: an exception is logged with its stack and ends that callback only.</summary>
internal static class Guard
{
    /// <summary>So many callbacks may join those of a frame: one that always adds another must not hold it for ever.</summary>
    public const int MostAdded = 5000;

    public static void Run<T>(T target, Action<T> callback)
    {
        try
        {
            callback(target);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, target);
        }
    }

    /// <summary>Each listener hears it, whatever the others do.</summary>
    public static void Tell(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Run(listener, static listener => listener());
    }

    public static void Tell<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(value);
            }
            catch (Exception exception)
            {
                EngineLog.Write(exception, value);
            }
        }
    }
}
