using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Hands the state of the toggle on its object to scripts, and its clicks if they want to decide themselves.
/// </summary>
public class ToggleLuaListener : ScriptComponent
{
    public LuaFunctionRef? onValueChanged;

    /// <summary>Heard only after <see cref="SetClickFunction"/>.</summary>
    public LuaFunctionRef? onClick;

    readonly ControlLink<UILib.Toggle> link = new();
    UILib.Toggle? clickedToggle;

    /// <summary>Each call attaches once more: a change is then told that many times.</summary>
    public static ToggleLuaListener Get(SceneObject target)
    {
        ControlLink<UILib.Toggle>.Require(target);
        var listener = target.FindOrAdd<ToggleLuaListener>();
        listener.AttachToggle();
        return listener;
    }

    public static ToggleLuaListener Get(Component component) => Get(component.SceneObject);

    public void AttachToggle() => link.Attach(SceneObject).ValueChanged?.AddListener(OnValueChanged);

    public void OnValueChanged(bool isOn) => onValueChanged.Run(isOn);

    /// <summary>From now on a click leaves the toggle as it is and goes to the function.</summary>
    public void SetClickFunction(LuaFunctionRef? function)
    {
        onClick = function;
        clickedToggle = ControlLink<UILib.Toggle>.Require(SceneObject);
        clickedToggle.RemoveClickListeners();
        clickedToggle.AddClickListener(OnToggleClick);
    }

    public void OnToggleClick(bool isOn) => onClick.Run(isOn);

    protected override void OnEnded()
    {
        link.Detach(toggle => toggle.ValueChanged?.RemoveListener(OnValueChanged));
        clickedToggle.OrNull()?.RemoveClickListeners();
        ScriptCalls.Release(onValueChanged, onClick);
        onValueChanged = onClick = null;
    }
}
