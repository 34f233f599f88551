using Kelmo.Engine;

namespace Kelmo;

// A line around the model, and the trail of a blade.
public partial class SceneEntity
{
    public void SetHighlightColor(Colour colour) => EnableHighlight(colour, colour, 0);

    /// <summary>The line changes between two colours.</summary>
    /// <param name="frequency">There and back, in a second.</param>
    public void EnableHighlight(Colour from, Colour to, float frequency)
    {
        if (NeedsModel())
            Use<Outline>().Show(from, to, frequency);
    }

    public void DisableHighlight() => Find<Outline>()?.Hide();

    public void DisableHighlightFlash() => DisableHighlight();

    public void EnableWeaponTrail()
    {
        if (NeedsModel())
            Use<BladeTrail>().Start();
    }

    public void StopWeaponTrail() => Find<BladeTrail>()?.Stop();
}
