using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Turns a round part of the picture to and fro, a little. Places and sizes are parts of the picture.</summary>
public sealed class TwirlEffect : ImageEffectBase
{
    const float WidestAngle = 1.3f * Maths.DegreesToRadians;

    static readonly int Area = Shader.PropertyId("_Area");
    static readonly int Angle = Shader.PropertyId("_Angle");

    public Vector2 radius = new(0.3f);
    public Vector2 center = new(0.5f);

    /// <summary>Speed; with 1 it takes six seconds to and fro.</summary>
    public float factor = 1;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetVector(Area, new Vector4(center, radius.X, radius.Y));
        material.SetFloat(Angle, MathF.Sin(GameClock.Time * factor) * WidestAngle);
        Graphics.Blit(source, destination, material);
    }
}
