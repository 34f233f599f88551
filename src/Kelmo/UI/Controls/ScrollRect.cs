using System.Numerics;
using Kelmo;
using Kelmo.Engine;
using Kelmo.Lua;

namespace UILib;

/// <summary>A scroll view that tells a script where it is and whether the player drags it.</summary>
public class ScrollRect : Kelmo.Engine.ScrollRect
{
    /// <summary>Gets the normalised position as two numbers, at every change.</summary>
    public LuaFunctionRef? onMoveCallback;

    public override void OnBeginDrag(PointerEvent? pointer)
    {
        base.OnBeginDrag(pointer);
        IsDragging = true;
    }

    public override void OnEndDrag(PointerEvent? pointer)
    {
        base.OnEndDrag(pointer);
        IsDragging = IsHeld;
    }

    public bool IsDragging { get; private set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ValueChanged?.AddListener(OnScrollValueChanged);
    }

    protected override void OnDisabled()
    {
        ValueChanged?.RemoveListener(OnScrollValueChanged);
        IsDragging = false;
        base.OnDisabled();
    }

    protected override void OnEnded() => onMoveCallback?.Dispose();

    void OnScrollValueChanged(Vector2 position) => onMoveCallback.Run(position.X, position.Y);
}
