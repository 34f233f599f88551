using Kelmo.Engine;

namespace Kelmo;

/// <content>What stands between the main camera and its target. Without a main camera nothing happens.</content>
public partial class ClientUtil
{
    /// <param name="layerMask">Layers of what may be hidden.</param>
    public static void SetRayExamineTarget(Transform? target, int layerMask)
    {
        if (Camera.Main is { } eye)
            eye.SceneObject.FindOrAdd<RayExamine>().SetTarget(target, layerMask);
    }

    /// <summary>Hides what is in the way now, and shows what no longer is.</summary>
    public static void RunRayExamine()
    {
        if (Camera.Main is { } eye)
            eye.SceneObject.FindOrAdd<RayExamine>().Examine();
    }

    /// <summary>What is hidden now stays so.</summary>
    public static void ClearRayExamine()
    {
        if (Camera.Main is { } eye && eye.SceneObject.FindComponent<RayExamine>() is { } examiner)
            examiner.ClearHiddenList();
    }
}
