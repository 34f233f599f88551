/*
 * Hands its public settings to a BloomPyramid on each draw, with the source as both of the first
 * two pictures. Intensity and clamp pass through BloomLook.ToLinear on the way, while the
 * thresholds go as they are.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A glow around what is bright, for cameras that show a model.</summary>
public sealed class BloomEffectSec : CameraEffect
{
    public float intensity = 1;
    public float threshold = 1;
    public float softThreshold;
    public float clamp = 65472;
    public float anamorphicRatio;
    public float diffusion = 7;
    public Colour addColor = Colour.White;
    public bool fastMode;

    readonly BloomPyramid pyramid = new();

    public float Threshold
    {
        // Keeps the value from 0 to 10, so 12 becomes 10; writing to the field directly skips this
        // limit.
        set => threshold = Math.Clamp(value, 0, 10);
    }

    private protected override string ShaderFile => nameof(BloomPyramid);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        pyramid.Draw(source, source, destination, material, new BloomLook(
            threshold, softThreshold, BloomLook.ToLinear(intensity), BloomLook.ToLinear(clamp), anamorphicRatio, diffusion,
            addColor, fastMode));
}
