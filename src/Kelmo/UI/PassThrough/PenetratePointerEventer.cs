using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Hands presses, releases and clicks on to what lies beneath its object; a click arrives as a submit first.
/// </summary>
public class PenetratePointerEventer : ScriptComponent, IDownHandler, IUpHandler, IClickHandler
{
    /// <summary>To the first object only, whether it cares or not.</summary>
    public bool isPenetrateOnce = true;

    public void OnDown(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.Down);

    public void OnUp(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.Up);

    public void OnPointerClick(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, isPenetrateOnce, PassedEvent.Submit, PassedEvent.Click);
}
