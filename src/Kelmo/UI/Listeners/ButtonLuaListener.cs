using Kelmo.Engine;

namespace Kelmo;

/// <summary>A long press stays one when the pointer leaves: its release is told, and is no click.</summary>
public class ButtonLuaListener : PressLuaListener
{
    private protected override bool KeepsLongPress => true;

    public static ButtonLuaListener Get(SceneObject target) => target.FindOrAdd<ButtonLuaListener>();

    public static ButtonLuaListener Get(Component component) => Get(component.SceneObject);
}
