/*
 * Hands its three public values to the material at each draw, so a change shows in the next
 * picture.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Saturation, brightness and contrast of the main camera's picture; 1 changes nothing.</summary>
public sealed class ColourPass : PicturePass
{
    public float saturation = 1;
    public float brightness = 1;
    public float contrast = 1;

    internal override int Order => 30;

    private protected override string ShaderFile => nameof(ColourScreenEffect);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        // Written every time, since switching the pass off destroys the material and its values
        // with it.
        ColourScreenEffect.Grade(material, saturation, brightness, contrast);
        Graphics.Blit(source, destination, material, 0);
    }
}
