using Kelmo.Engine;

namespace Kelmo;

/// <summary>Tells a panel of the end of its first frame in sight, and goes.</summary>
public class UILateFrameEvent : ScriptComponent
{
    internal UIPanel? Panel { get; set; }

    protected override void OnLate()
    {
        var panel = Panel;
        Panel = null;
        Enabled = false;
        Destroy(this);
        panel?.NotifyLateFrame();
    }
}
