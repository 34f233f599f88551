using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Fog that thickens with distance, and fog that lies in hollows. Smooths edges on its way, if wished.</summary>
public sealed class FogPass : PicturePass
{
    const int Fog = 0, Smooth = 1;

    static readonly int Depth = Shader.PropertyId("_Depth");
    static readonly int Distance = Shader.PropertyId("_Distance");
    static readonly int Height = Shader.PropertyId("_Height");
    static readonly int Smoothing = Shader.PropertyId("_Smoothing");

    public Colour colour = Colour.White;

    /// <summary>0 is no fog: edges may be smooth all the same.</summary>
    public float density = 8;

    /// <summary>Below it lies the fog of the hollows.</summary>
    public float startHeight = 220;

    /// <summary>For a kilometre, like that of the distance.</summary>
    public float heightFallOff = 12;

    public float startDistance = 40;
    public float distanceFallOff = 1.2f;
    public bool isHeightLinear;
    public bool isDistanceLinear;

    /// <summary>0 both kinds, 1 distance only, 2 height only.</summary>
    public int mode;

    public bool smoothsEdges;

    internal override int Order => 10;

    internal override bool IsNeeded => density != 0 || smoothsEdges;

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (density == 0)
        {
            Graphics.Blit(source, destination, material, Smooth);
            return;
        }

        material.SetTexture(Depth, Stack.Depth);
        material.SetColour(ShaderRegistry.ColorId, colour);
        material.SetVector(Distance, Line(startDistance, distanceFallOff, isDistanceLinear, mode != 2));
        material.SetVector(Height, Line(startHeight, heightFallOff, isHeightLinear, mode != 1));
        material.SetFloat(Smoothing, smoothsEdges ? 1 : 0);
        Graphics.Blit(source, destination, material, Fog);
    }

    Vector4 Line(float start, float fallOff, bool isLinear, bool isOn) =>
        new(start, fallOff / 1000 * density, isLinear ? 1 : 0, isOn ? 1 : 0);
}
