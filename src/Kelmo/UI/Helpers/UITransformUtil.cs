/*
 * Names, switches, places, turns and scales transforms. The helpers for rectangles and scene
 * objects send their child searches and parent changes here, and UIComponentUtil its child search,
 * so a change to those two methods reaches them as well. The vector setters replace all three axes
 * at once.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Changes transforms with plain numbers.</summary>
public static class UITransformUtil
{
    public static void SetName(Transform target, string name) => target.Name = name;

    public static void SetActive(Transform target, bool active) => target.SceneObject.SetActive(active);

    /// <summary>None when there is no such path below the object.</summary>
    public static SceneObject? FindChild(Transform target, string path) => target.Find(path).OrNull()?.SceneObject;

    /// <summary>Keeps the place against the parent, not the one in the world.</summary>
    public static void SetParent(Transform target, SceneObject parent) => 
        target.SetParent(parent != null ? parent.Transform : throw new ArgumentNullException(nameof(parent)), false);

    /// <summary>
    /// Sets z to 0 instead of keeping it: a target at (3, 4, 7) given 1 and 2 ends at (1, 2, 0).
    /// </summary>
    public static void SetPositionXY(Transform target, float x, float y) => SetPosition(target, x, y, 0);

    public static void SetPosition(Transform target, float x, float y, float z) =>
        target.Position = new Vector3(x, y, z);

    /// <summary>
    /// Resets the local z to 0 too; use SetLocalPosition to keep a depth.
    /// </summary>
    public static void SetLocalPositionXY(Transform target, float x, float y) => SetLocalPosition(target, x, y, 0);

    public static void SetLocalPosition(Transform target, float x, float y, float z) =>
        target.LocalPosition = new Vector3(x, y, z);

    public static void SetLocalEulerAngles(Transform target, float x, float y, float z) =>
        target.LocalEulerAngles = new Vector3(x, y, z);

    public static void SetLocalScale(Transform target, float x, float y, float z) =>
        target.LocalScale = new Vector3(x, y, z);
}
