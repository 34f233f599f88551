namespace Kelmo.Engine;

/// <summary>Plays the states of a controller.</summary>
public class Animator : SwitchableComponent
{
    /// <summary>Raised and not yet taken by a transition.</summary>
    internal HashSet<string> Triggers { get; } = [];

    public void SetTrigger(string name) => Triggers.Add(name);

    public void ResetTrigger(string name) => Triggers.Remove(name);
}
