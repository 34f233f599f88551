using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What lies on the ground's layer of the scene.</summary>
static class Ground
{
    const float Above = 500;

    /// <summary>The highest ground below or above somebody's feet. Who stands elsewhere, as in a panel, has none.</summary>
    public static bool Find(Vector3 feet, out RayHit ground) =>
        Find(feet.X, feet.Z, out ground) && MathF.Abs(feet.Y - ground.Point.Y) <= 2 * Above;

    /// <summary>The highest ground at a place.</summary>
    public static bool Find(float x, float z, out RayHit ground) => Physics.LineCast(
        new Vector3(x, Above, z), new Vector3(x, -Above, z), out ground, 1 << GameDefines.Current.LayerGround);
}
