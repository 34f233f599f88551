namespace Kelmo;

/// <summary>Switches the effects of the main camera.</summary>
public class CameraEffectControl
{
    /// <summary>Once a frame: starts those whose delay is over.</summary>
    internal static void UpdateDelays()
    {
    }
}
