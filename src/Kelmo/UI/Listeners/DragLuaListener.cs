/*
 * Receives the engine's drag events and runs, for each stage, the script function first and the
 * host's delegate second. Both sides share the one listener on an object, and IsNeeded tells
 * whether either still has a use for it.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Hands drags of an object to scripts, then to the host.</summary>
public class DragLuaListener : ScriptComponent, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    public LuaFunctionRef? onBeginDrag;
    public LuaFunctionRef? onDrag;
    public LuaFunctionRef? onEndDrag;

    internal PointerEventDataDelegate? onBeginDragHandler;
    internal PointerEventDataDelegate? onDragHandler;
    internal PointerEventDataDelegate? onEndDragHandler;

    /// <summary>
    /// Set by Get and not reset, so IsNeeded stays true from then on, even while no function is
    /// assigned.
    /// </summary>
    bool isAskedFor;

    public delegate void PointerEventDataDelegate(PointerEvent? pointer);

    /// <summary>Scripts may still give it functions when they have asked for it.</summary>
    internal bool IsNeeded => isAskedFor || (onBeginDrag ?? onDrag ?? onEndDrag) != null || onDragHandler != null;

    public static DragLuaListener Get(SceneObject target)
    {
        var listener = target.FindOrAdd<DragLuaListener>();
        listener.isAskedFor = true;
        return listener;
    }

    public static DragLuaListener Get(Component component) => Get(component.SceneObject);

    public void OnBeginDrag(PointerEvent? pointer)
    {
        // The order matters: an error that leaves this call keeps the host's delegate from
        // running.
        onBeginDrag.Run(pointer);
        onBeginDragHandler?.Invoke(pointer);
    }

    public void OnDrag(PointerEvent? pointer)
    {
        onDrag.Run(pointer);
        onDragHandler?.Invoke(pointer);
    }

    public void OnEndDrag(PointerEvent? pointer)
    {
        onEndDrag.Run(pointer);
        onEndDragHandler?.Invoke(pointer);
    }

    /// <summary>
    /// Only the script functions are released here; the host's delegates stay set.
    /// </summary>
    protected override void OnEnded() => ScriptCalls.Release(onBeginDrag, onDrag, onEndDrag);
}
