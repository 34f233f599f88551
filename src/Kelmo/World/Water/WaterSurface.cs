using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What lies on the water's layer of the scene.</summary>
static class WaterSurface
{
    const float Above = 500;

    /// <summary>None where there is no water.</summary>
    public static float? HeightAt(float x, float z) => Physics.LineCast(
        new Vector3(x, Above, z), new Vector3(x, -Above, z), out var surface, 1 << GameDefines.Current.LayerWater,
        QueryTriggers.Hit) ? surface.Point.Y : null;
}
