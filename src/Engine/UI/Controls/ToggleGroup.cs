namespace Kelmo.Engine;

/// <summary>Keeps at most one of its toggles on.</summary>
public class ToggleGroup : UiComponent
{
    readonly List<Toggle> toggles = [];

    /// <summary>Switches all others off, in the order in which they registered.</summary>
    public void NotifyOn(Toggle toggle) => NotifyOn(toggle, true);

    public void Unregister(Toggle toggle) => toggles.Remove(toggle);

    public void Register(Toggle toggle)
    {
        if (!toggles.Contains(toggle))
            toggles.Add(toggle);
    }

    public bool AnyOn() => toggles.Exists(static toggle => toggle.IsOn);

    /// <summary>Filtered while it is walked.</summary>
    public IEnumerable<Toggle> ActiveToggles() => toggles.Where(static toggle => toggle.IsOn);

    public void SetAllOff()
    {
        var allowed = AllowSwitchOff;
        AllowSwitchOff = true;
        try
        {
            for (var i = 0; i < toggles.Count; i++)
                toggles[i].IsOn = false;
        }
        finally
        {
            AllowSwitchOff = allowed;
        }
    }

    /// <summary>All toggles may be off at once.</summary>
    [Stored]
    public bool AllowSwitchOff { get; set; }

    internal void NotifyOn(Toggle toggle, bool notifies)
    {
        if (toggle == null || !toggles.Contains(toggle))
            throw new ArgumentException($"the toggle does not belong to the group {Name}", nameof(toggle));
        for (var i = 0; i < toggles.Count; i++)
            if (toggles[i] != toggle)
                toggles[i].Set(false, notifies);
    }
}
