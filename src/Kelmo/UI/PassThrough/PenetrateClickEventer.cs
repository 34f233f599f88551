using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hands clicks on to what lies beneath its object.</summary>
public class PenetrateClickEventer : ScriptComponent, IClickHandler
{
    /// <summary>To the first object only, whether it cares or not.</summary>
    public bool PenetrateOneLayer = true;

    public void OnPointerClick(PointerEvent? pointer) =>
        UIUtil.PassEventBeneath(pointer, SceneObject, PenetrateOneLayer, PassedEvent.Click);
}
