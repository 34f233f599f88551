using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets an entity glow in one colour, then in another, and go out.</summary>
sealed class ColourFlash : PassingLook
{
    /// <summary>For materials that cannot glow.</summary>
    const string GlowingShader = "Character/Standard";

    Colour first;
    Colour second;
    float strength;
    float duration;
    float elapsed;
    bool hasChangedShaders;

    public void Start(float seconds, float newStrength, Colour newFirst, Colour newSecond)
    {
        Stop();
        (duration, strength, first, second, elapsed) = (seconds, newStrength, newFirst, newSecond, 0);
        hasChangedShaders = false;
        foreach (var look in Looks.Whole)
        {
            if (look.IsGlow || look.HasProperty(ShaderRegistry.FlashColorId))
                continue;
            look.SetShader(ShaderRegistry.Current.FindShader(GlowingShader));
            hasChangedShaders = true;
        }

        Begin();
        OnFrame();
    }

    protected override bool GoOn()
    {
        Looks.SetGlow(ColourAt(elapsed / duration), strength);
        elapsed += GameClock.UnscaledFrameTime;
        return elapsed < duration;
    }

    protected override void TakeOff()
    {
        Looks.SetGlow(null, 0);
        if (hasChangedShaders)
            Looks.RestoreMaterials();
    }

    /// <summary>The first colour is there after a quarter, the second after three.</summary>
    Colour ColourAt(float part)
    {
        var wave = MathF.Sin(part * MathF.Tau);
        return part switch
        {
            < 0.25f => Colour.Lerp(Colour.Black, first, wave),
            < 0.75f => Colour.Lerp(second, first, 0.5f + 0.5f * wave),
            _ => Colour.Lerp(Colour.Black, second, -wave),
        };
    }
}
