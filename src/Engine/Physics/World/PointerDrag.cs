using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Tells the scripts on a collider's object, every frame, that the pointer was pressed on it and is still down.
/// </summary>
internal sealed class PointerDrag(PhysicsScene scene)
{
    SceneObject? held;

    public void Update()
    {
        if (Input.WasMousePressed(0))
            held = UnderPointer(Input.MousePosition);
        if (!Input.IsMouseHeld(0))
            held = null;
        if (held == null)
            return;
        for (var i = 0; i < held.Parts.Length; i++)
            if (held.Parts[i] is ScriptComponent { IsRunning: true } script
                && (script.OwnType.Callbacks & ScriptCallbacks.OnPointerDrag) != 0)
                Guard.Run(script, static script => script.OnPointerDrag());
    }

    /// <summary>The camera that draws last is asked first.</summary>
    SceneObject? UnderPointer(Vector3 pointer)
    {
        scene.Sync();
        foreach (var camera in Runtime.Current.Rendering.Cameras.OrderByDescending(static camera => camera.Depth))
        {
            if (camera.TargetTexture != null || !camera.PixelRect.Contains(pointer))
                continue;
            var ray = camera.ScreenToRay(pointer);
            var filter = new QueryFilter(camera.EventMask & camera.CullingMask & Physics.DefaultLayers);
            if (scene.Search.RayCast(ray.Origin, ray.Direction, camera.FarClip, filter, out var hit))
                return hit.Collider!.SceneObject;
        }

        return null;
    }
}
