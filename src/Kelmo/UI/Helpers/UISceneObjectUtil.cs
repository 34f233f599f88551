using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Changes scene objects with plain numbers.</summary>
public static class UISceneObjectUtil
{
    public static void SetName(SceneObject target, string name) => target.Name = name;

    public static void SetActive(SceneObject target, bool active) => target.SetActive(active);

    /// <summary>None when there is no such path below the object.</summary>
    public static SceneObject? FindChild(SceneObject target, string path) => 
        UITransformUtil.FindChild(target.Transform, path);

    /// <summary>Keeps the place against the parent, not the one in the world.</summary>
    public static void SetParent(SceneObject target, SceneObject parent) => 
        UITransformUtil.SetParent(target.Transform, parent);

    public static void SetPositionXY(SceneObject target, float x, float y) => SetPosition(target, x, y, 0);

    public static void SetPosition(SceneObject target, float x, float y, float z) =>
        target.Transform.Position = new Vector3(x, y, z);

    public static void SetLocalPositionXY(SceneObject target, float x, float y) => SetLocalPosition(target, x, y, 0);

    public static void SetLocalPosition(SceneObject target, float x, float y, float z) =>
        target.Transform.LocalPosition = new Vector3(x, y, z);

    public static void SetLocalEulerAngles(SceneObject target, float x, float y, float z) =>
        target.Transform.LocalEulerAngles = new Vector3(x, y, z);

    public static void SetScale(SceneObject target, float x, float y, float z) =>
        target.Transform.LocalScale = new Vector3(x, y, z);

    /// <summary>With the end of the frame.</summary>
    public static void Release(SceneObject target) => EngineObject.Destroy(target);

    /// <summary>With the end of the frame.</summary>
    public static void DestroyComponent(Component component) => EngineObject.Destroy(component);

    public static void DestroyComponentImmediate(Component component) => EngineObject.DestroyNow(component);
}
