using Kelmo.Engine;

namespace Kelmo;

/// <summary>For anything else that the host wants to be clicked.</summary>
public class ClickListener : PressListener
{
    public static ClickListener Get(SceneObject target) => target.FindOrAdd<ClickListener>();

    public static ClickListener Get(Component component) => Get(component.SceneObject);
}
