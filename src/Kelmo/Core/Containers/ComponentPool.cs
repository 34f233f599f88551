using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The pool of components that each live on a scene object of their own. The object of an idle one is inactive; the
/// engine's own components have their objects left as they are.
/// </summary>
public sealed class ComponentPool : KeyedPool<Component>
{
    Type? type;
    SceneObject? parent;
    string objectName = "";

    /// <summary>The pool has let go of some idle objects.</summary>
    public event Action? Shrunk;

    public override string PoolTypeName => type?.Name ?? "";

    bool IsScripted => typeof(ScriptComponent).IsAssignableFrom(type);

    /// <summary>Once a pool; later calls change nothing and return false. Both counts are at least 1.</summary>
    public bool Init(
        Type componentType, int initCount, int shrinkPoint, SceneObject? parentObject = null,
        string nameOfObjects = "Pooled")
    {
        if (IsInitialised)
            return false;
        type = componentType;
        parent = parentObject;
        objectName = nameOfObjects;
        Start(initCount, shrinkPoint);
        return true;
    }

    public override Component? Get()
    {
        var component = base.Get();
        if (component != null && IsScripted)
            component.SceneObject.SetActive(true);
        return component;
    }

    protected override Component? Make()
    {
        try
        {
            var holder = new SceneObject(objectName);
            if (parent != null)
                holder.Transform.SetParent(parent.Transform);
            var component = holder.AddComponent(type!);
            holder.SetActive(false);
            return component;
        }
        catch (Exception exception)
        {
            ClientLog.Warning("No new {0}: {1}", type, exception.Message);
            return null;
        }
    }

    protected override void OnReleased(Component released)
    {
        if (IsScripted)
            released.SceneObject.SetActive(false);
    }

    protected override void OnDestroyed(Component destroyed)
    {
        if (IsScripted)
            EngineObject.Destroy(destroyed.SceneObject);
        else
            ClientLog.Warning("The object of a pooled {0} stays.", type);
    }

    protected override void OnShrunk() => Shrunk?.Invoke();
}
