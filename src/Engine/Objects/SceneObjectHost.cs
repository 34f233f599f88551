/*
 * Lets C# callers name a component type as a type argument instead of passing a Type and casting.
 * On a scene object most calls forward to the Type versions; on a component they go to its scene
 * object, so the component itself can be among the results. Look-ups take any reference type,
 * interfaces included.
 */
namespace Kelmo.Engine;

/// <summary>Look-ups by type argument, for C# callers.</summary>
public static class SceneObjectHost
{
    extension(SceneObject target)
    {
        // Asking for a transform type that the object already has returns the present transform,
        // not a second one.
        public T AddComponent<T>() where T : Component => (T)target.AddComponent(typeof(T));

        public T? FindComponent<T>() where T : class
        {
            foreach (var component in target.Parts)
                if (component is T found)
                    return found;
            return null;
        }

        // The Type search has matched T already, so the cast yields null only when nothing was
        // found.
        public T? FindComponentBelow<T>(bool inactive = false) where T : class =>
            target.FindComponentBelow(typeof(T), inactive) as T;

        public T? FindComponentAbove<T>() where T : class => target.FindComponentAbove(typeof(T)) as T;

        public T[] Components<T>() where T : class => [.. target.Components(typeof(T)).Cast<T>()];

        public T[] ComponentsBelow<T>(bool inactive = false) where T : class =>
            [.. target.ComponentsBelow(typeof(T), inactive).Cast<T>()];
    }

    extension(Component component)
    {
        public T? FindComponent<T>() where T : class => component.SceneObject.FindComponent<T>();

        public T? FindComponentBelow<T>(bool inactive = false) where T : class =>
            component.SceneObject.FindComponentBelow<T>(inactive);

        public T? FindComponentAbove<T>() where T : class => component.SceneObject.FindComponentAbove<T>();

        public T[] Components<T>() where T : class => component.SceneObject.Components<T>();

        public T[] ComponentsBelow<T>(bool inactive = false) where T : class =>
            component.SceneObject.ComponentsBelow<T>(inactive);
    }
}
