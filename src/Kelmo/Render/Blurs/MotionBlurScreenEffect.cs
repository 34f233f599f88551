/*
 * Ties a TimedBlurPass to a camera: OnFrame moves its clock on, and Draw shows the distance it has
 * reached. The pass is handed this effect so that it can disable it once the blur has faded.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A <see cref="TimedBlurPass"/> on any camera.</summary>
public sealed class MotionBlurScreenEffect : ImageEffectBase
{
    internal TimedBlurPass Blur { get; } = new();

    private protected override string ShaderFile => RadialBlur.ShaderFile;

    public void SetParams(float sampleDistance, float sampleStrength) => Blur.SetParams(sampleDistance, sampleStrength);

    protected override void OnStart() => StopOnWeakDevice();

    protected override void OnFrame() => Blur.Advance(this);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Blur.Draw(source, destination, material);
}
