namespace Kelmo;

/// <summary>Switches the effects of the main camera.</summary>
public class CameraEffectControl
{
    /// <summary>Once a frame: starts those whose delay is over.</summary>
    internal static void Update()
    {
    }

    /// <summary>Of everything on <see cref="GameDefines.LayerDistortionMask"/>.</summary>
    internal static void StartMaskedDistortion(in MaskedDistortion distortion)
    {
    }
}
