/*
 * Gives a component an on/off switch that starts on; only a real change of the stored flag calls
 * Refresh.
 */
namespace Kelmo.Engine;

public class SwitchableComponent : Component
{
    bool enabled = true;

    [Stored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            Refresh();
        }
    }

    public bool IsActiveAndEnabled => IsRunning;

    internal override bool IsSwitchedOn => enabled;
}
