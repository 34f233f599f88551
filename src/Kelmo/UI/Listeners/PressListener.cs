/*
 * Turns raw pointer events into host callbacks and adds double click and long press. OnDown begins
 * a PointerPress, OnFrame polls it and calls onLongPress once the duration is reached, and OnUp
 * and OnPointerClick read IsLong to tell how the press went.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hands the pointer's events on an object to the host, as the listeners of scripts do.</summary>
public abstract class PressListener : ScriptComponent, IEnterHandler, IDownHandler, IUpHandler, IClickHandler,
    IExitHandler
{
    public VoidDataDelegate? onPointerEnter;
    public VoidDataDelegate? onPointerExit;
    public VoidDataDelegate? onClickDown;
    public VoidDataDelegate? onClickUp;
    public VoidDataDelegate? onClick;
    public VoidDataDelegate? onDblClick;

    /// <summary>While it is set, a long press is no click.</summary>
    public VoidObjDelegate? onLongPress;

    public VoidDataDelegate? onLongPressUp;

    /// <summary>In seconds of game time.</summary>
    public float longPressDuration = 1;

    PointerPress press;

    public void OnPointerClick(PointerEvent? pointer)
    {
        // A double click does not replace the click: onClick is considered for the same event
        // below.
        if (pointer is { ClickCount: 2 })
            onDblClick?.Invoke(pointer);
        if (!press.IsLong || onLongPress == null)
            onClick?.Invoke(pointer);
    }

    public void OnDown(PointerEvent? pointer)
    {
        press.Begin();
        onClickDown?.Invoke(pointer);
    }

    public void OnUp(PointerEvent? pointer)
    {
        // End clears only the down state. IsLong survives it, so the check below and a click that
        // follows still know the press was long.
        press.End();
        onClickUp?.Invoke(pointer);
        if (press.IsLong)
            onLongPressUp?.Invoke(pointer);
    }

    public void OnEnter(PointerEvent? pointer) => onPointerEnter?.Invoke(pointer);

    public void OnExit(PointerEvent? pointer)
    {
        // Clears IsLong as well, so a release after leaving is not told as a long one.
        press.Forget();
        onPointerExit?.Invoke(pointer);
    }

    protected override void OnFrame()
    {
        if (press.BecomesLong(longPressDuration))
            onLongPress?.Invoke(SceneObject);
    }

    protected override void OnDestroyed()
    {
        onPointerEnter = onPointerExit = onClickDown = onClickUp = onClick = onDblClick = onLongPressUp = null;
        onLongPress = null;
    }
}
