using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What lies on the ground's layer of the scene.</summary>
static class Ground
{
    const float Above = 500;

    /// <summary>The highest ground at a place.</summary>
    public static bool Find(float x, float z, out RayHit ground) => Physics.LineCast(
        new Vector3(x, Above, z), new Vector3(x, -Above, z), out ground, 1 << GameDefines.Current.LayerGround);
}
