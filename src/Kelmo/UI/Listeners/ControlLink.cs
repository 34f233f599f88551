using Kelmo.Engine;

namespace Kelmo;

/// <summary>The control that a listener hears, and how often it has joined it.</summary>
sealed class ControlLink<T> where T : Component
{
    int count;

    public T? Control { get; private set; }

    public static T Require(SceneObject target) => target.FindComponent<T>() is { } control
        ? control
        : throw new InvalidOperationException($"{target.Name} has no {typeof(T).Name} to listen to");

    public T Attach(SceneObject target)
    {
        var control = Require(target);
        count = Control == control ? count + 1 : 1;
        return Control = control;
    }

    /// <summary>Takes out the own listeners, not those of others.</summary>
    public void Detach(Action<T> removeOnce)
    {
        for (; count > 0 && Control != null; count--)
            removeOnce(Control);
    }
}
