using Kelmo.Engine;

namespace UILib;

/// <summary>Shows one object while the toggle of its own object is on, and another while it is off.</summary>
public class ToggleViewGovern : ScriptComponent
{
    public Toggle? toggle;
    public SceneObject? onView;
    public SceneObject? offView;

    protected override void OnCreated()
    {
        toggle = SceneObject.FindComponent<Toggle>();
        if (toggle == null)
            return;
        toggle.ValueChanged?.AddListener(Apply);
        Apply(toggle.IsOn);
    }

    protected override void OnDestroyed() => toggle.OrNull()?.ValueChanged?.RemoveListener(Apply);

    void Apply(bool isOn)
    {
        onView.OrNull()?.SetActive(isOn);
        offView.OrNull()?.SetActive(!isOn);
    }
}
