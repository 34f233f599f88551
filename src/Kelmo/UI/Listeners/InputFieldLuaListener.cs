using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Hands what the player writes into the entry field on its object to scripts.</summary>
public class InputFieldLuaListener : ScriptComponent
{
    /// <summary>Gets the whole text.</summary>
    public LuaFunctionRef? onValueChanged;

    public LuaFunctionRef? onEndEdit;

    readonly ControlLink<UILib.InputField> link = new();

    /// <summary>Each call attaches once more: a change is then told that many times.</summary>
    public static InputFieldLuaListener Get(SceneObject target)
    {
        ControlLink<UILib.InputField>.Require(target);
        var listener = target.FindOrAdd<InputFieldLuaListener>();
        listener.AttachInputField();
        return listener;
    }

    public static InputFieldLuaListener Get(Component component) => Get(component.SceneObject);

    public void AttachInputField()
    {
        var field = link.Attach(SceneObject);
        field.ValueChanged?.AddListener(OnValueChanged);
        field.EditEnded?.AddListener(OnEndEdit);
    }

    public void OnValueChanged(string? text) => onValueChanged.Run(text);

    public void OnEndEdit(string? text) => onEndEdit.Run(text);

    protected override void OnEnded()
    {
        link.Detach(field =>
        {
            field.ValueChanged?.RemoveListener(OnValueChanged);
            field.EditEnded?.RemoveListener(OnEndEdit);
        });
        ScriptCalls.Release(onValueChanged, onEndEdit);
        onValueChanged = onEndEdit = null;
    }
}
