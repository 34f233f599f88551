using Kelmo.Engine;

namespace Kelmo;

/// <summary>A pulse of red from the edges of the screen, as when somebody is hurt. It fades away by itself.</summary>
public sealed class RedScreenEffect : ImageEffectBase
{
    /// <summary>A game may bring a picture of this name: the brighter, the redder.</summary>
    const string Picture = "flash";

    static readonly int Overlay = Shader.PropertyId("_Overlay");
    static readonly int Amount = Shader.PropertyId("_Amount");

    /// <summary>Speed of the pulse.</summary>
    public float factor = 5;

    /// <summary>Seconds for which it pulses before it fades.</summary>
    public float splashTime = 1.35f;

    Texture? overlay;
    float left;
    float strength;

    protected override void OnEnabled()
    {
        (left, strength) = (splashTime, 0);
        overlay = BundleAssetHelper.LoadOptionalImage(Picture);
    }

    protected override void OnFrame()
    {
        left -= GameClock.FrameTime;
        if (left > 0)
            strength = MathF.Abs(MathF.Cos(GameClock.Time * factor)) * 0.5f + 0.3f;
        else
            strength -= GameClock.FrameTime * 0.5f;
        if (strength <= 0)
            Enabled = false;
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetTexture(Overlay, overlay);
        material.SetFloat(Amount, strength);
        Graphics.Blit(source, destination, material);
    }
}
