using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lets a body float: the water carries each part of it that is below the surface. Entities fall and are pushed only while
/// they are in the water.
/// </summary>
public sealed class Buoyancy : ScriptComponent
{
    /// <summary>
    /// Kilograms a cubic metre; the water carries less than 700. What shall float level needs an angular drag of about 1.
    /// </summary>
    public float Density = 700;

    public int SlicesPerAxis = 2;

    /// <summary>Only parts within the mesh count, not all within its box.</summary>
    public bool IsConcave;

    /// <summary>Neighbouring parts are joined until there are no more.</summary>
    public int VoxelsLimit = 16;

    /// <summary>The water's strength changes between these two at every step.</summary>
    public float force1 = 0.2f, force2 = 1.2f;

    const float Damping = 0.1f, WaterDensity = 1000;

    /// <summary>In seconds. With longer steps the water would push what has left it already, up and up.</summary>
    const float LongestStep = 0.02f;

    Rigidbody? body;
    List<Vector3> voxels = [];

    /// <summary>In which an entity is. They may lie side by side, and go with their scene while somebody swims.</summary>
    readonly List<Collider> waters = [];

    float halfHeight;
    float forcePerVoxel;

    /// <summary>The entity that this object stands for.</summary>
    SceneEntity? Entity => EntityManager.Current.GetEntityByNode(SceneObject);

    protected override void OnStart()
    {
        var collider = this.FindComponent<Collider>();
        if (collider == null)
        {
            ClientLog.Warning("{0} floats without a collider and gets one", SceneObject.Name);
            var added = SceneObject.AddComponent<MeshCollider>();
            (added.IsConvex, collider) = (true, added);
        }

        body = this.FindComponent<Rigidbody>();
        if (body == null)
        {
            ClientLog.Warning("{0} floats without a body and gets one", SceneObject.Name);
            body = SceneObject.AddComponent<Rigidbody>();
        }

        var (place, turn) = (Transform.Position, Transform.Rotation);
        Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        Measure(collider, body);
        Transform.SetPositionAndRotation(place, turn);
    }

    protected override void OnFixed()
    {
        Leave(null);
        if (body == null || body.IsKinematic)
            return;
        var strength = float.Lerp(force1, force2, Random.Shared.NextSingle()) * forcePerVoxel;
        var isOverWater = false;
        foreach (var voxel in voxels)
        {
            var place = Transform.PointToWorld(voxel);
            if (WaterSurface.HeightAt(place.X, place.Z) is not { } water)
                continue;
            isOverWater = true;
            if (water <= place.Y - halfHeight)
                continue;
            var depth = Math.Clamp((water - place.Y) / (2 * halfHeight) + 0.5f, 0, 1);
            var lift = new Vector3(0, MathF.Sqrt(depth) * strength, 0);
            body.AddForceAt(lift - Damping * body.Mass * body.VelocityAtPoint(place), place);
        }

        if (isOverWater && !body.IsSleeping())
            GameClock.LimitNextFixedStep(LongestStep);
    }

    protected override void OnTriggerEnter(Collider other)
    {
        if (other.SceneObject.Layer != GameDefines.Current.LayerWater || Entity is not { } entity)
            return;
        waters.Add(other);
        entity.EnablePhysics();
    }

    protected override void OnTriggerExit(Collider other) => Leave(other);

    /// <param name="water">None for those that have gone themselves.</param>
    void Leave(Collider? water)
    {
        var count = waters.Count;
        for (var i = count - 1; i >= 0; i--)
            if (waters[i] == water)
                waters.RemoveAt(i);
        if (count > 0 && waters.Count == 0)
            Entity?.DisablePhysics();
    }

    /// <summary>While the object stands at the origin, upright.</summary>
    void Measure(Collider collider, Rigidbody body)
    {
        var bounds = collider.Bounds;
        var thinnest = Math.Min(Math.Min(bounds.Size.X, bounds.Size.Y), bounds.Size.Z);
        if (!(thinnest > 0 && Density > 0))
        {
            ClientLog.Warning("{0} has no size or density and sinks", SceneObject.Name);
            return;
        }

        var slices = Math.Clamp(SlicesPerAxis, 1, FloatingParts.MostSlices);
        halfHeight = thinnest / (2 * slices);
        body.CentreOfMass = Transform.PointToLocal(bounds.Centre);
        voxels = FloatingParts.Slice(bounds, slices);
        if (IsConcave && collider is MeshCollider mesh)
            FloatingParts.KeepInside(voxels, mesh, bounds.Centre);
        for (var i = 0; i < voxels.Count; i++)
            voxels[i] = Transform.PointToLocal(voxels[i]);
        FloatingParts.Weld(voxels, VoxelsLimit);
        forcePerVoxel = body.Mass / Density * MathF.Abs(Physics.Gravity.Y) * WaterDensity / voxels.Count;
    }
}
