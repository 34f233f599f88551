using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A swell around a point of the picture that goes on and on.</summary>
/// <param name="Look">
/// Height of the waves, how many there are to the picture's height, how many pass in a second, and how far they reach.
/// </param>
readonly record struct PictureWave(Vector2 Centre, Vector4 Look)
{
    public const string ShaderFile = nameof(PictureWave);

    static readonly int CentreId = Shader.PropertyId("_Centre");
    static readonly int LookId = Shader.PropertyId("_Look");

    public void Draw(RenderTexture source, RenderTexture destination, Material material, float divisor = 1)
    {
        material.SetVector(CentreId, new Vector4(Centre, 0, 0));
        material.SetVector(LookId, Look);
        PictureGrid.Draw(source, destination, material, 0, divisor);
    }
}
