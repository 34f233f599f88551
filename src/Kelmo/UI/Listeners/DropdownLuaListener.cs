using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Hands the choices of the dropdown on its object to scripts.</summary>
public class DropdownLuaListener : ScriptComponent
{
    /// <summary>Gets the number of the choice.</summary>
    public LuaFunctionRef? onValueChanged;

    readonly ControlLink<UILib.Dropdown> link = new();

    /// <summary>Each call attaches once more: a change is then told that many times.</summary>
    public static DropdownLuaListener Get(SceneObject target)
    {
        ControlLink<UILib.Dropdown>.Require(target);
        var listener = target.FindOrAdd<DropdownLuaListener>();
        listener.AttachDropdown();
        return listener;
    }

    public static DropdownLuaListener Get(Component component) => Get(component.SceneObject);

    public void AttachDropdown() => link.Attach(SceneObject).ValueChanged?.AddListener(OnValueChanged);

    public void OnValueChanged(int index) => onValueChanged.Run(index);

    protected override void OnEnded()
    {
        link.Detach(dropdown => dropdown.ValueChanged?.RemoveListener(OnValueChanged));
        onValueChanged?.Dispose();
        onValueChanged = null;
    }
}
