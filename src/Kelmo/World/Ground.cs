using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Height and slope of what lies on the ground layer.</summary>
static class Ground
{
    const float Top = 500, Bottom = -500;

    /// <summary>The point of the ground above or below a place, and the direction away from the surface. False where there is none.</summary>
    public static bool Find(float x, float z, out RayHit hit) => Physics.LineCast(
        new Vector3(x, Top, z), new Vector3(x, Bottom, z), out hit, 1 << GameDefines.LayerGround);
}
