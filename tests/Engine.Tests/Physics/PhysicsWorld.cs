/*
 * Gives physics tests short ways to build boxes, bodies and mesh fields in the empty world they
 * inherit, and to compare points within a tolerance.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Things to put into a world of colliders.</summary>
public abstract class PhysicsWorld : EmptyWorld
{
    protected static BoxCollider Box(Vector3 position, Vector3? size = null, int layer = 0)
    {
        var owner = new SceneObject("box") { Layer = layer };
        owner.Transform.Position = position;
        var box = owner.AddComponent<BoxCollider>();
        box.Size = size ?? Vector3.One;
        return box;
    }

    /// <summary>
    /// The body joins the object that already carries the box, so a caller reaches both through one
    /// scene object.
    /// </summary>
    protected static Rigidbody Falling(Vector3 position, Vector3? size = null) =>
        Box(position, size).SceneObject.AddComponent<Rigidbody>();

    /// <summary>A square field of triangles around the origin, one pair a metre.</summary>
    protected static MeshCollider Field(int side, Func<float, float, float> height)
    {
        var mesh = new MeshBuilder().AddGrid(side, side, (u, v) =>
        {
            // Turns grid shares into metres around the origin: with a side of 40, u = 0.25 gives x
            // = -10. The vertex normal is straight up even on slopes.
            var (x, z) = ((u - 0.5f) * side, (v - 0.5f) * side);
            return (new Vector3(x, height(x, z), z), Vector3.UnitY);
        }).Build("field");
        var collider = new SceneObject("field").AddComponent<MeshCollider>();
        collider.Mesh = mesh;
        return collider;
    }

    protected static void Near(Vector3 expected, Vector3 actual, float within = 1e-3f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"expected {expected}, got {actual}");
}

internal static class Colliders
{
    public static Collider GetCollider(this Rigidbody body) => (Collider)body.FindComponent(typeof(Collider))!;
}
