using Kelmo.Engine;

namespace Kelmo;

// Short looks that leave nothing behind. They need a model with one mesh.
public partial class SceneEntity
{
    /// <summary>Lets it light up, from one brightness towards another and back.</summary>
    public void StartMaterialPulse(float duration, float from, float to)
    {
        if (HasOneMesh())
            Use<BrightnessPulse>().Start(duration, from, to);
    }

    public void StopMaterialPulse() => Find<BrightnessPulse>()?.Stop();

    /// <summary>Lets it blink in the rhythm that the package gives.</summary>
    public void StartBlink()
    {
        if (HasOneMesh())
            Use<BrightnessBlink>().Start();
    }

    /// <summary>Lets it glow in the first colour, then in the second.</summary>
    /// <param name="intensity">Times the colours.</param>
    public void StartColorFlash(float duration, float intensity, Colour colourA, Colour colourB)
    {
        if (HasOneMesh())
            Use<ColourFlash>().Start(duration, intensity, colourA, colourB);
    }

    public void StopColorFlash() => Find<ColourFlash>()?.Stop();

    /// <summary>Colours it in turn, until it is stopped.</summary>
    /// <param name="frequency">Half turns a second.</param>
    public void StartFlash(Colour from, Colour to, float frequency)
    {
        if (NeedsSkin() != null)
            Use<ColourTint>().Start(from, to, frequency);
    }

    public void StopFlash() => Find<ColourTint>()?.Stop();

    bool HasOneMesh()
    {
        var has = IsModelLoaded && Model.MainRenderer != null;
        if (!has)
            Warn("it has no model of one mesh that could shine");
        return has;
    }
}
