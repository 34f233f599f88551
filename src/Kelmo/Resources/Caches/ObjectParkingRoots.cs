using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Parents that outlive scenes: for what is shown across a change of scene, and, far away, for what waits to be shown
/// again.
/// </summary>
public sealed class ObjectParkingRoots : Singleton<ObjectParkingRoots>
{
    static readonly Vector3 OutOfSight = new(-10000);

    readonly Transform entityModels = NewRoot("Entity models");
    readonly Transform cachedInstances = NewRoot("Cached instances");
    readonly Transform cachedObjects = NewRoot("Cached objects");
    readonly Transform templates = NewRoot("Templates");
    readonly Transform ghosts = NewRoot("Ghosts");

    public Transform EntityModelRoot => entityModels;

    public void ParkEntityModel(SceneObject? target) => Hang(target, entityModels);

    public void ParkGhost(SceneObject? target) => Hang(target, ghosts);

    public void ParkCachedInstance(SceneObject? target) => Park(target, cachedInstances);

    public void ParkCachedObject(SceneObject? target) => Park(target, cachedObjects);

    public void ParkTemplate(SceneObject? target) => Park(target, templates);

    /// <summary>Logs the shown models at debug level.</summary>
    public void DumpRootA() => DumpChildren(entityModels);

    /// <summary>Logs the templates at debug level.</summary>
    public void DumpRootB() => DumpChildren(templates);

    /// <summary>At the origin, and there in every scene.</summary>
    internal static Transform NewRoot(string name)
    {
        var root = new SceneObject(name);
        EngineObject.Keep(root);
        return root.Transform;
    }

    static void Hang(SceneObject? target, Transform root)
    {
        if (target != null)
            target.Transform.SetParent(root);
    }

    static void Park(SceneObject? target, Transform root)
    {
        if (target == null)
            return;
        target.SetActive(false);
        target.Transform.SetParent(root);
        target.Transform.LocalPosition = OutOfSight;
    }

    static void DumpChildren(Transform root)
    {
        ClientLog.Debug("{0}: {1}", root.Name, root.ChildCount);
        for (var i = 0; i < root.ChildCount; i++)
        {
            var child = root.GetChild(i).SceneObject;
            var renderer = child.FindComponent<Renderer>();
            if (renderer == null)
                ClientLog.Debug("{0}: not drawn", child.Name);
            else
                ClientLog.Debug("{0}: drawn, has a material: {1}", child.Name, renderer.SharedMaterial != null);
        }
    }
}
