using Kelmo.Engine;

namespace Kelmo;

/// <summary>A pointer that leaves ends its press, and a long one is forgotten.</summary>
public class ClickLuaListener : PressLuaListener
{
    private protected override bool KeepsLongPress => false;

    public static ClickLuaListener Get(SceneObject target) => target.FindOrAdd<ClickLuaListener>();

    public static ClickLuaListener Get(Component component) => Get(component.SceneObject);
}
