using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Hands clicks on to what lies beneath its object, as a submit first, and keeps presses and drags to itself.
/// </summary>
public class PenetrateEventer : ScriptComponent, IDownHandler, IUpHandler, IClickHandler, IBeginDragHandler,
    IDragHandler, IEndDragHandler
{
    /// <summary>To the first object only, whether it cares or not.</summary>
    public bool isPenetrateOnce = true;

    public void OnDown(PointerEvent? pointer)
    {
    }

    public void OnUp(PointerEvent? pointer)
    {
    }

    public void OnPointerClick(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.Submit, PassedEvent.Click);

    public void OnBeginDrag(PointerEvent? pointer)
    {
    }

    public void OnDrag(PointerEvent? pointer)
    {
    }

    public void OnEndDrag(PointerEvent? pointer)
    {
    }
}
