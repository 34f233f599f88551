using Kelmo.Engine;

namespace Kelmo;

/// <summary>A wide lens. The shape's third number is the edge of the picture that stays still.</summary>
public sealed class ScreenDistortionEffect4 : RingEffect
{
    private protected override int Pass => 3;

    private protected override void Bend(RenderTexture source, RenderTexture destination, Material material) =>
        PictureGrid.Draw(source, destination, material, Pass);
}
