using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A box that scripts have put in the way. Its centre lies on the ground.</summary>
internal readonly record struct NavObstacleBox(Vector3 Centre, Vector3 Size, SceneObject Object)
{
    const float Tolerance = 1e-10f;

    public bool IsLike(Vector3 centre, Vector3 size) =>
        Vector3.DistanceSquared(Centre, centre) < Tolerance && Vector3.DistanceSquared(Size, size) < Tolerance;

    /// <summary>Twice as far to each side as the box reaches: a way that ends close by would end at the box.</summary>
    public bool IsNear(Vector3 point) =>
        Math.Abs(point.X - Centre.X) <= Size.X && Math.Abs(point.Z - Centre.Z) <= Size.Z;
}
