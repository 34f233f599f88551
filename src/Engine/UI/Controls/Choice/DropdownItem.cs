namespace Kelmo.Engine;

/// <summary>A row of an open dropdown. Its parts are stored, so that a copy of the row knows its own.</summary>
internal sealed class DropdownItem : ScriptComponent, ICancelHandler, IEnterHandler
{
    public TextLabel? Text;
    public Image? Image;
    public Toggle? Toggle;

    /// <summary>Keys go on from the row that the pointer touched last.</summary>
    public void OnEnter(PointerEvent? pointer) => EventSystem.Current?.Select(SceneObject);

    public void OnCancel(UiEvent? cancel)
    {
        for (var node = SceneObject.Node; node != null; node = node.Parent)
            foreach (var part in node.Owner.Parts)
                if (part is Dropdown dropdown)
                {
                    dropdown.Hide();
                    return;
                }
    }
}
