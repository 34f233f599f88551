namespace Kelmo.Engine;

/// <summary>Listeners to one change of a control. They may add and remove each other while it is invoked.</summary>
public class ValueEvent<T>
{
    Action<T>? listeners;

    public void AddListener(Action<T>? listener) => listeners += listener;

    public void RemoveListener(Action<T>? listener) => listeners -= listener;

    public void RemoveAllListeners() => listeners = null;

    /// <summary>A listener that fails is logged and does not stop the others.</summary>
    public void Invoke(T value)
    {
        if (listeners == null)
            return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(value);
            }
            catch (Exception exception)
            {
                EngineLog.Write(exception, listener.Target);
            }
        }
    }
}
