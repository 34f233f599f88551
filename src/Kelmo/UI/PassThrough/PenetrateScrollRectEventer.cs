using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets drags on its object move a scroll view, wherever that lies.</summary>
public class PenetrateScrollRectEventer : ScriptComponent, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    public UILib.ScrollRect? scrollRect;

    public void OnBeginDrag(PointerEvent? pointer) => scrollRect.OrNull()?.OnBeginDrag(pointer);

    public void OnDrag(PointerEvent? pointer) => scrollRect.OrNull()?.OnDrag(pointer);

    public void OnEndDrag(PointerEvent? pointer) => scrollRect.OrNull()?.OnEndDrag(pointer);
}
