namespace Kelmo.Engine;

/// <summary>Names of the triggers that a control raises in its animator.</summary>
[Stored]
public sealed class AnimationTriggers
{
    public string Normal = "Normal";
    public string Highlighted = "Highlighted";
    public string Pressed = "Pressed";
    public string Selected = "Selected";
    public string Disabled = "Disabled";
}
