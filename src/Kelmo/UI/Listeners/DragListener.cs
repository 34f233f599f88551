/*
 * Passes the engine's drag events on to delegates that host code sets on the listener found or
 * added by Get.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hands drags of an object to the host.</summary>
public class DragListener : ScriptComponent, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    public VoidDataDelegate? onBeginDrag;
    public VoidDataDelegate? onDrag;
    public VoidDataDelegate? onEndDrag;

    /// <summary>
    /// Repeated calls give the same listener, so a plain assignment to a callback replaces the
    /// earlier one.
    /// </summary>
    public static DragListener Get(SceneObject target) => target.FindOrAdd<DragListener>();

    public static DragListener Get(Component component) => Get(component.SceneObject);

    public void OnBeginDrag(PointerEvent? pointer) => onBeginDrag?.Invoke(pointer);

    public void OnDrag(PointerEvent? pointer) => onDrag?.Invoke(pointer);

    public void OnEndDrag(PointerEvent? pointer) => onEndDrag?.Invoke(pointer);

    protected override void OnDestroyed() => onBeginDrag = onDrag = onEndDrag = null;
}
