using Kelmo.Engine;

namespace UILib;

/// <summary>An entry field whose hint can vanish as soon as the player selects it.</summary>
public class InputField : Kelmo.Engine.InputField
{
    public bool isSelectHidePlaceHolder;

    bool isSelected;

    public override void OnSelect(UiEvent? selection)
    {
        base.OnSelect(selection);
        isSelected = true;
    }

    public override void OnDeselect(UiEvent? selection)
    {
        base.OnDeselect(selection);
        isSelected = false;

        // A script may have ended the entry before.
        ForceLabelUpdate();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        isSelected = false;
    }

    protected override void OnLate()
    {
        base.OnLate();
        if ((isSelected || IsFocused) && isSelectHidePlaceHolder && Placeholder.OrNull() is { } hint)
            hint.Enabled = false;
    }
}
