using Kelmo.Engine;

namespace Kelmo;

/// <summary>For buttons of the host's own screens.</summary>
public class ButtonListener : PressListener
{
    public static ButtonListener Get(SceneObject target) => target.FindOrAdd<ButtonListener>();

    public static ButtonListener Get(Component component) => Get(component.SceneObject);
}
