using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hands drags on to what lies beneath its object.</summary>
public class PenetrateDragEventer : ScriptComponent, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    /// <summary>To the first object only, whether it cares or not.</summary>
    public bool isPenetrateOnce = true;

    public void OnBeginDrag(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.BeginDrag);

    public void OnDrag(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.Drag);

    public void OnEndDrag(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.EndDrag);
}
