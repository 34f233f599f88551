namespace Kelmo.Engine;

/// <summary>What a scene says about reflections, halos and flares. Kept for whoever asks; nothing is drawn of it.</summary>
internal sealed class ReflectionLook
{
    public CubeMap? Custom { get; set; }
    public float Intensity { get; set; } = 1;
    public int Bounces { get; set; } = 1;
    public int Mode { get; set; }

    /// <summary>Pixels on each side.</summary>
    public int Resolution { get; set; } = 128;

    public float HaloStrength { get; set; } = 0.5f;
    public float FlareStrength { get; set; } = 1;
    public float FlareFadeSpeed { get; set; } = 3;
}
