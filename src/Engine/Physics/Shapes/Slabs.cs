using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>Where a ray enters a box along the axes.</summary>
internal static class Slabs
{
    const float Still = 1e-20f;

    /// <summary>
    /// A component of 0 becomes very large instead of infinite: a ray that runs along a face still counts as inside.
    /// </summary>
    public static Vector3 Inverse(Vector3 direction) =>
        new(Inverse(direction.X), Inverse(direction.Y), Inverse(direction.Z));

    /// <summary>Whether the ray reaches the box before the limit, and where; 0 when it starts inside.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool Crosses(Vector3 min, Vector3 max, Vector3 origin, Vector3 inverse, float limit, out float enter)
    {
        var (first, second) = ((min - origin) * inverse, (max - origin) * inverse);
        var (near, far) = (Vector3.MinNative(first, second), Vector3.MaxNative(first, second));
        enter = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0));
        return enter <= MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, limit));
    }

    static float Inverse(float value) => 1 / (MathF.Abs(value) < Still ? MathF.CopySign(Still, value) : value);
}
