using System.Numerics;

namespace Kelmo.Engine;

public partial class Rigidbody
{
    // Work until the next fixed step has passed.
    Vector3 force;
    Vector3 torque;

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force)
    {
        Maths.Finite(force);
        Prepare();
        if (isKinematic)
            return;
        WakeUp();
        if (mode == ForceMode.Impulse)
            Velocity += force / mass;
        else if (mode == ForceMode.VelocityChange)
            Velocity += force;
        else
            this.force += mode == ForceMode.Acceleration ? force * mass : force;
    }

    public void AddForce(float x, float y, float z, ForceMode mode = ForceMode.Force) =>
        AddForce(new Vector3(x, y, z), mode);

    /// <summary>Along the body's own axes.</summary>
    public void AddLocalForce(Vector3 force, ForceMode mode = ForceMode.Force) =>
        AddForce(Vector3.Transform(force, Rotation), mode);

    public void AddLocalForce(float x, float y, float z, ForceMode mode = ForceMode.Force) =>
        AddLocalForce(new Vector3(x, y, z), mode);

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        Maths.Finite(torque);
        Prepare();
        if (isKinematic)
            return;
        WakeUp();
        if (mode == ForceMode.Impulse)
            AngularVelocity += Turned(torque, static (value, inertia) => value / inertia);
        else if (mode == ForceMode.VelocityChange)
            AngularVelocity += torque;
        else
            this.torque += mode == ForceMode.Acceleration
                ? Turned(torque, static (value, inertia) => value * inertia)
                : torque;
    }

    public void AddTorque(float x, float y, float z, ForceMode mode = ForceMode.Force) =>
        AddTorque(new Vector3(x, y, z), mode);

    public void AddLocalTorque(Vector3 torque, ForceMode mode = ForceMode.Force) =>
        AddTorque(Vector3.Transform(torque, Rotation), mode);

    public void AddLocalTorque(float x, float y, float z, ForceMode mode = ForceMode.Force) =>
        AddLocalTorque(new Vector3(x, y, z), mode);

    /// <summary>Pushes at a point of the world, which also turns the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 position, ForceMode mode = ForceMode.Force)
    {
        var lever = Maths.Finite(position) - WorldCentreOfMass;

        // The turning part depends on the mass in every mode, so it is counted in newtons.
        var weighted = mode is ForceMode.Acceleration or ForceMode.VelocityChange ? force * mass : force;
        var kind = mode is ForceMode.Impulse or ForceMode.VelocityChange ? ForceMode.Impulse : ForceMode.Force;
        AddForce(weighted, kind);
        AddTorque(Vector3.Cross(lever, weighted), kind);
    }

    /// <summary>
    /// Pushes away from a point, less with the distance and not at all beyond the radius; a radius of 0 has no end.
    /// </summary>
    /// <param name="upwards">How far the blast seems to come from below its centre.</param>
    public void AddExplosionForce(
        float force, Vector3 centre, float radius, float upwards = 0, ForceMode mode = ForceMode.Force)
    {
        var nearest = ClosestPointOnBounds(Maths.Finite(centre));
        var distance = Vector3.Distance(nearest, centre);
        if (radius > 0 && distance >= radius)
            return;
        var target = distance > 0 ? nearest : WorldCentreOfMass;
        var away = Maths.SafeNormalize(target - (centre - Vector3.UnitY * upwards));
        AddForceAt(away * (force * (radius > 0 ? 1 - distance / radius : 1)), nearest, mode);
    }

    /// <summary>Works on a vector of the world along the axes of the inertia.</summary>
    Vector3 Turned(Vector3 value, Func<Vector3, Vector3, Vector3> work)
    {
        var axes = Rotation * inertiaAxes;
        return Vector3.Transform(work(Vector3.Transform(value, Quaternion.Conjugate(axes)), inertia), axes);
    }
}
