using Kelmo.Engine;

namespace Kelmo;

/// <summary>Takes the colours away: for good, or once up and down.</summary>
public sealed class GrayScreenEffect : ImageEffectBase
{
    static readonly int Amount = Shader.PropertyId("_Amount");

    bool isFading;
    float duration;
    float elapsed;
    float brightness = 1;

    /// <summary>Ends by itself.</summary>
    /// <param name="duration">Seconds; grey is strongest after half of them.</param>
    /// <param name="brightness">Of the grey picture.</param>
    public void Fade(float duration, float brightness)
    {
        (isFading, elapsed, this.duration, this.brightness) = (true, 0, duration, brightness);
        Enabled = duration > 0;
    }

    /// <summary>For good: a fade ends, too.</summary>
    public void Switch(bool on) => (Enabled, isFading, brightness) = (on, false, 1);

    protected override void OnFrame()
    {
        if (!isFading)
            return;
        elapsed += GameClock.FrameTime;
        if (!(elapsed < duration))
            Switch(false);
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetFloat(Amount, isFading ? MathF.Sin(elapsed / duration * MathF.PI) : 1);
        material.SetFloat(ShaderRegistry.BrightnessId, brightness);
        Graphics.Blit(source, destination, material);
    }
}
