/*
 * Grades the picture in a single shader pass: Draw sets saturation, brightness and contrast
 * through Grade, then the added colour, and blits. Grade is static and takes its values as
 * arguments, so other code can set the same three properties on another material.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Another mood, for cameras whose assets carry it. 1 is neutral, but for what is added.</summary>
public sealed class ColourScreenEffect : ImageEffectBase
{
    static readonly int Saturation = Shader.PropertyId("_Saturation");
    static readonly int Contrast = Shader.PropertyId("_Contrast");
    static readonly int AddColour = Shader.PropertyId("_AddColour");

    public float saturation = 1;
    public float value = 1;
    public float contrast = 1;
    public Colour addColor = new(0, 0, 0);
    public float addColorValue;

    protected override void OnStart() => StopOnWeakDevice();

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        Grade(material, saturation, value, contrast);
        // Colour and factor count only as a product, so setting addColor alone adds nothing while
        // addColorValue is still 0.
        material.SetColour(AddColour, addColor * addColorValue);
        Graphics.Blit(source, destination, material, 0);
    }

    internal static void Grade(Material material, float saturation, float brightness, float contrast)
    {
        material.SetFloat(Saturation, saturation);
        material.SetFloat(ShaderRegistry.BrightnessId, brightness);
        material.SetFloat(Contrast, contrast);
    }
}
