using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets an entity glow in one colour, then in another, and go out.</summary>
sealed class ColourFlash : PassingLook
{
    /// <summary>For materials that cannot glow.</summary>
    const string GlowingShader = "Character/Standard";

    /// <summary>Of details that cannot glow, such as a visor of glass, with the shaders that they get back.</summary>
    readonly List<(Material Material, Shader? Shader)> details = [];

    Colour first;
    Colour second;
    float strength;
    float duration;
    float elapsed;
    bool hasChangedBody;

    static Shader? Glowing => ShaderRegistry.Current.FindShader(GlowingShader);

    public void Start(float seconds, float newStrength, Colour newFirst, Colour newSecond)
    {
        Stop();
        (duration, strength, first, second, elapsed) = (seconds, newStrength, newFirst, newSecond, 0);
        hasChangedBody = false;
        foreach (var look in Looks.Whole)
        {
            if (look.IsGlow || look.HasProperty(ShaderRegistry.FlashColorId))
                continue;
            if (look.IsDetail)
                details.AddRange(look.TakeOwnMaterials().Select(static material => (material, material.OrNull()?.Shader)));
            else
                hasChangedBody = true;
            look.SetShader(Glowing);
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

        // Who has become clear meanwhile stays so.
        var shaders = ShaderRegistry.Current;
        foreach (var (material, shader) in details)
            if (material != null && material.Shader == Glowing)
                material.Shader = shader;
            else if (material != null && material.Shader == shaders.GetReplacementShader(Glowing))
                material.Shader = shaders.GetReplacementShader(shader);
        details.Clear();
        if (hasChangedBody)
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
