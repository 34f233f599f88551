using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A box that scripts have put in the way. Its centre lies on the ground.</summary>
internal readonly record struct NavObstacleBox(Vector3 Centre, Vector3 Size, SceneObject Object)
{
    const float Tolerance = 1e-10f;

    public bool IsLike(Vector3 centre, Vector3 size) =>
        Vector3.DistanceSquared(Centre, centre) < Tolerance && Vector3.DistanceSquared(Size, size) < Tolerance;

    public Vector3 Corner => Centre - new Vector3(Size.X / 2, 0, Size.Z / 2);

    /// <summary>Seen from above.</summary>
    public bool Contains(Vector3 point) =>
        Math.Abs(point.X - Centre.X) <= Size.X / 2 && Math.Abs(point.Z - Centre.Z) <= Size.Z / 2;
}
