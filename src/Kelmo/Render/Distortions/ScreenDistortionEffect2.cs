using Kelmo.Engine;

namespace Kelmo;

/// <summary>Many waves behind each other, faster and faster, over a picture that may be coarser.</summary>
public sealed class ScreenDistortionEffect2 : RingEffect
{
    internal float Divisor { get; set; } = 2;

    private protected override int Pass => 1;

    private protected override bool Accelerates => true;

    private protected override void Bend(RenderTexture source, RenderTexture destination, Material material) =>
        PictureGrid.Draw(source, destination, material, Pass, Divisor);
}
