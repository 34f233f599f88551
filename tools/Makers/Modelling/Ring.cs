using System.Numerics;

namespace Kelmo.Makers;

/// <summary>One cross-section of a loft: an oval at a height, shifted sideways, perhaps with squarer corners.</summary>
/// <param name="Y">height along the loft</param>
/// <param name="Width">radius along x</param>
/// <param name="Depth">radius along z; as the width when 0</param>
/// <param name="X">shift along x</param>
/// <param name="Z">shift along z</param>
/// <param name="Square">0 an oval, 1 nearly a box</param>
/// <param name="Bend">how much the second bone moves it, 0 to 1</param>
internal readonly record struct Ring(
    float Y, float Width, float Depth = 0, float X = 0, float Z = 0, float Square = 0, float Bend = 0)
{
    public Vector3 Point(float angle)
    {
        var power = 1 - 0.75f * Square;
        var (sin, cos) = MathF.SinCos(angle);
        return new Vector3(
            X + Width * MathF.CopySign(MathF.Pow(MathF.Abs(sin), power), sin),
            Y,
            Z + (Depth == 0 ? Width : Depth) * MathF.CopySign(MathF.Pow(MathF.Abs(cos), power), cos));
    }
}
