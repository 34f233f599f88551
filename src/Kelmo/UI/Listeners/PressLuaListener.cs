using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Hands the pointer's events on an object to scripts.</summary>
public abstract class PressLuaListener : ScriptComponent, IEnterHandler, IDownHandler, IUpHandler, IClickHandler, IExitHandler
{
    public LuaFunctionRef? onPointerEnter;
    public LuaFunctionRef? onPointerExit;
    public LuaFunctionRef? onClickDown;
    public LuaFunctionRef? onClickUp;
    public LuaFunctionRef? onClick;
    public LuaFunctionRef? onDblClick;

    /// <summary>Gets the scene object. While it is set, a long press is no click.</summary>
    public LuaFunctionRef? onLongPress;

    public LuaFunctionRef? onLongPressUp;

    /// <summary>In seconds of game time.</summary>
    public float longPressDuration = 1;

    PointerPress press;

    /// <summary>Whether a long press stays one when the pointer leaves.</summary>
    private protected abstract bool KeepsLongPress { get; }

    public void OnPointerClick(PointerEvent? pointer)
    {
        if (pointer is { ClickCount: 2 })
            onDblClick.Run(pointer);
        if (!press.IsLong || !LuaReference.IsSet(onLongPress))
            onClick.Run(pointer);
    }

    public void OnDown(PointerEvent? pointer)
    {
        press.Begin();
        onClickDown.Run(pointer);
    }

    public void OnUp(PointerEvent? pointer)
    {
        press.End();
        onClickUp.Run(pointer);
        if (press.IsLong)
            onLongPressUp.Run(pointer);
    }

    public void OnEnter(PointerEvent? pointer) => onPointerEnter.Run(pointer);

    public void OnExit(PointerEvent? pointer)
    {
        if (KeepsLongPress)
            press.End();
        else
            press.Forget();
        onPointerExit.Run(pointer);
    }

    protected override void OnFrame()
    {
        if (press.BecomesLong(longPressDuration))
            onLongPress.Run(SceneObject);
    }

    protected override void OnEnded() => ScriptCalls.Release(
        onPointerEnter, onPointerExit, onClickDown, onClickUp, onClick, onDblClick, onLongPress, onLongPressUp);
}
