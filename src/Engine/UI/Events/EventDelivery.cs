namespace Kelmo.Engine;

/// <summary>
/// Hands events to the components of objects, in component order. One that fails is logged and stops no other.
/// </summary>
public static class EventDelivery
{
    /// <summary>Reaches this object alone. True when it has a handler.</summary>
    public static bool Send<THandler, TEvent>(SceneObject? target, TEvent data, Action<THandler, TEvent> call)
        where THandler : class, IEventHandler
    {
        if (target == null || !target.Active)
            return false;
        var isHandled = false;
        for (var i = 0; i < target.Parts.Length; i++)
        {
            if (target.Parts[i] is not THandler handler || !target.Parts[i].IsRunning)
                continue;
            isHandled = true;
            try
            {
                call(handler, data);
            }
            catch (Exception exception)
            {
                EngineLog.Write(exception, handler);
            }
        }

        return isHandled;
    }

    /// <summary>Reaches the nearest object, from the target upwards, that has a handler, and returns it.</summary>
    public static SceneObject? SendUp<THandler, TEvent>(SceneObject? target, TEvent data, Action<THandler, TEvent> call)
        where THandler : class, IEventHandler
    {
        var receiver = Find<THandler>(target);
        Send(receiver, data, call);
        return receiver;
    }

    /// <summary>The nearest object, from the target upwards, that would hear the event.</summary>
    public static SceneObject? Find<THandler>(SceneObject? target) where THandler : class, IEventHandler
    {
        if (target == null)
            return null;
        for (var node = target.Node; node != null; node = node.Parent)
            if (Hears<THandler>(node.Owner))
                return node.Owner;
        return null;
    }

    public static bool Hears<THandler>(SceneObject target) where THandler : class, IEventHandler
    {
        if (!target.Active)
            return false;
        foreach (var part in target.Parts)
            if (part is THandler && part.IsRunning)
                return true;
        return false;
    }
}
