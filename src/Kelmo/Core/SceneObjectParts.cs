using Kelmo.Engine;

namespace Kelmo;

static class SceneObjectParts
{
    /// <summary>The component of that class on the object, added when there is none.</summary>
    public static T FindOrAdd<T>(this SceneObject target) where T : Component =>
        target.FindComponent<T>() is { } present ? present : target.AddComponent<T>();
}
