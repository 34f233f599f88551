/*
 * Ties a Ripple to the life of the effect: enabling restarts its clock and each frame checks for
 * its end, while setting the ripple's look leaves the clock alone.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="Ripple"/> of five seconds.</summary>
public sealed class ScreenWaterWaveEffect : CameraEffect
{
    const float Seconds = 5;

    internal Ripple Ripple { get; } = new();

    private protected override string ShaderFile => Ripple.ShaderFile;

    protected override void OnEnabled() => Ripple.Restart();

    protected override void OnFrame() => Ripple.EndAfter(Seconds, this);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Ripple.Draw(source, destination, material);
}
