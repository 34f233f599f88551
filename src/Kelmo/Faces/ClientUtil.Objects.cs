using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Places of scene objects as plain numbers, which scripts pass faster than vectors. A missing object is at zero and stays there.
public partial class ClientUtil
{
    const float UsualDpi = 100;

    public static void SetPosition(SceneObject? target, float x, float y, float z)
    {
        if (target != null)
            target.Transform.Position = new Vector3(x, y, z);
    }

    public static void SetLocalPosition(SceneObject? target, float x, float y, float z)
    {
        if (target != null)
            target.Transform.LocalPosition = new Vector3(x, y, z);
    }

    public static void GetPosition(SceneObject? target, out float x, out float y, out float z) =>
        Split(target == null ? default : target.Transform.Position, out x, out y, out z);

    public static void GetLocalPosition(SceneObject? target, out float x, out float y, out float z) =>
        Split(target == null ? default : target.Transform.LocalPosition, out x, out y, out z);

    public static void GetRotation(SceneObject? target, out float x, out float y, out float z, out float w)
    {
        var rotation = target == null ? default : target.Transform.Rotation;
        (x, y, z, w) = (rotation.X, rotation.Y, rotation.Z, rotation.W);
    }

    /// <summary>Inactive descendants too.</summary>
    public static void SetLayerAll(SceneObject? target, int layer) => SceneObjectUtil.SetLayerRecursive(target, layer);

    /// <summary>The object itself or the first one below it with the name. The flag does not count.</summary>
    public static SceneObject? FindChild(SceneObject? target, string? name, bool flag = false) =>
        SceneObjectUtil.FindDescendant(target, name);

    /// <summary>The callback comes at the end. Path type and ease are the tweens' own numbers.</summary>
    public static void MoveAlongPath(
        Transform transform, Vector3[] points, float duration, int pathType, int ease, TweenCallback? callback) =>
        transform.MovePath(points, duration, (PathType)pathType).SetEase((Ease)ease).OnComplete(callback);

    /// <summary>Degrees from the x axis to the direction between two points, 0 to 180; 90 for the same point.</summary>
    public static float GetDirectionAngle(Vector2 from, Vector2 to)
    {
        var way = to - from;
        var length = way.Length();
        return length > 1e-5f ? MathF.Acos(Math.Clamp(way.X / length, -1, 1)) * (180 / MathF.PI) : 90;
    }

    public static float GetScreenDiagonalInches() =>
        new Vector2(Screen.Width, Screen.Height).Length() / (Screen.Dpi == 0 ? UsualDpi : Screen.Dpi);

    static void Split(Vector3 place, out float x, out float y, out float z) => (x, y, z) = (place.X, place.Y, place.Z);
}
