using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>
/// Lets the object and the colliders on and below it fall, push and be pushed as one body. Angular velocities are in
/// radians a second, about the world's axes.
/// </summary>
public partial class Rigidbody : Component
{
    const float HeaviestMass = 1e9f;

    Vector3 velocity;
    Vector3 angularVelocity;
    float mass = 1;
    bool isKinematic;
    BodyConstraints constraints;
    CollisionMode collisionMode;

    public Vector3 Velocity
    {
        get => simulated?.Velocity ?? velocity;
        set
        {
            velocity = Maths.Finite(value);
            if (simulated == null || isKinematic)
                return;
            simulated.Velocity = value;
            MarkAwake(value);
        }
    }

    public Vector3 AngularVelocity
    {
        get => simulated?.AngularVelocity ?? angularVelocity;
        set
        {
            angularVelocity = Maths.Finite(value);
            if (simulated == null || isKinematic)
                return;
            simulated.AngularVelocity = value;
            MarkAwake(value);
        }
    }

    /// <summary>The share of the velocity that the air takes in a second.</summary>
    [Stored]
    public float Drag { get; set => field = Maths.Finite(value); }

    [Stored]
    public float AngularDrag { get; set => field = Maths.Finite(value); } = 0.05f;

    [Stored]
    public float Mass
    {
        get => mass;
        set
        {
            if (!(value is > 0 and <= HeaviestMass))
                throw new ArgumentOutOfRangeException(nameof(value), value, $"a mass is above 0 and at most {HeaviestMass} kg");
            mass = value;
            isMassOld = true;
        }
    }

    [Stored]
    public bool UseGravity { get; set; } = true;

    public float MaxDepenetrationVelocity { get; set; } = 10;

    /// <summary>Moves only as it is told, and pushes others without being pushed.</summary>
    [Stored]
    public bool IsKinematic
    {
        get => isKinematic;
        set
        {
            isKinematic = value;
            ApplySettings();
        }
    }

    public bool FreezeRotation
    {
        get => (constraints & BodyConstraints.Rotation) == BodyConstraints.Rotation;
        set => Constraints = value ? constraints | BodyConstraints.Rotation : constraints & ~BodyConstraints.Rotation;
    }

    [Stored]
    public BodyConstraints Constraints
    {
        get => constraints;
        set
        {
            constraints = value;
            ApplySettings();
        }
    }

    [Stored]
    public CollisionMode CollisionMode
    {
        get => collisionMode;
        set
        {
            collisionMode = value;
            ApplySettings();
        }
    }

    /// <summary>In the object's space.</summary>
    public Vector3 CentreOfMass
    {
        get
        {
            Prepare();
            return ownCentre ?? Divide(centre, builtScale);
        }
        set
        {
            ownCentre = Maths.Finite(value);
            isMassOld = true;
        }
    }

    public Vector3 WorldCentreOfMass => Transform.PointToWorld(CentreOfMass);

    /// <summary>The axes to which <see cref="InertiaTensor"/> belongs.</summary>
    public Quaternion InertiaRotation
    {
        get
        {
            Prepare();
            return inertiaAxes;
        }
        set
        {
            Prepare();
            (hasOwnInertia, inertiaAxes, isMassOld) = (true, Maths.SafeNormalize(value), true);
        }
    }

    /// <summary>How hard the body is to turn about each of its axes.</summary>
    public Vector3 InertiaTensor
    {
        get
        {
            Prepare();
            return inertia;
        }
        set
        {
            if (!(value.X > 0 && value.Y > 0 && value.Z > 0))
                throw new ArgumentOutOfRangeException(nameof(value), value, "an inertia is above 0");
            Prepare();
            (hasOwnInertia, inertia, isMassOld) = (true, Maths.Finite(value), true);
        }
    }

    /// <summary>Whether others bump into the body and triggers notice it.</summary>
    [Stored]
    public bool DetectCollisions
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (simulated != null)
                Scene.Rules.ForgetContacts();
        }
    } = true;

    /// <summary>Where the simulation has the body; what is shown may lag behind when it is interpolated.</summary>
    public Vector3 Position
    {
        get
        {
            Prepare();
            return simulated == null ? Transform.Position : SimulatedPosition;
        }
        set => Transform.Position = Maths.Finite(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Prepare();
            return simulated?.Orientation ?? Transform.Rotation;
        }
        set => Transform.Rotation = value;
    }

    [Stored]
    public BodyInterpolation Interpolation { get; set; }

    public int SolverIterations { get; set; } = Physics.SolverIterations;

    /// <summary>Slower bodies fall asleep: half the square of the velocity.</summary>
    public float SleepThreshold { get; set => field = Maths.Finite(value); } = Physics.SleepThreshold;

    public float MaxAngularVelocity { get; set => field = Math.Max(Maths.Finite(value), 0); } = 50;

    public int SolverVelocityIterations { get; set; } = Physics.SolverVelocityIterations;

    /// <summary>Sets the mass that the colliders would have, in kilograms a cubic metre.</summary>
    public void SetDensity(float density)
    {
        Prepare();
        Mass = density * (shape.Volume > 0 ? shape.Volume : 1);
    }

    /// <summary>Takes the body there within the next fixed step; a kinematic one pushes what is in its way.</summary>
    public void MovePosition(Vector3 position) =>
        (targetPosition, SceneObject.Node.Mover) = (Maths.Finite(position), this);

    public void MoveRotation(Quaternion rotation) =>
        (targetRotation, SceneObject.Node.Mover) = (Maths.SafeNormalize(rotation), this);

    public void Sleep()
    {
        (velocity, angularVelocity, force, torque) = (default, default, default, default);
        Rest(true);
    }

    public bool IsSleeping() => isAsleep ?? (simulated is { IsActive: false });

    public void WakeUp() => Rest(false);

    public void ResetCentreOfMass() => (ownCentre, isMassOld) = (null, true);

    public void ResetInertiaTensor() => (hasOwnInertia, isMassOld) = (false, true);

    public Vector3 VelocityAtLocalPoint(Vector3 point) => VelocityAtPoint(Transform.PointToWorld(point));

    public Vector3 VelocityAtPoint(Vector3 point) =>
        Velocity + Vector3.Cross(AngularVelocity, point - WorldCentreOfMass);

    /// <summary>
    /// The object has been placed, maybe where it is still shown: the body goes back to there. Inlined, this would slow down
    /// all moves of nodes.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal void ForgetPosition()
    {
        targetPosition = null;
        if (simulated == null)
            return;
        before.Position = shownPosition;
        Put(shownPosition, simulated.Orientation);
        ReportBelow(SceneObject.Node);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    internal void ForgetRotation()
    {
        targetRotation = null;
        if (simulated == null)
            return;
        before.Rotation = shownRotation;
        Put(SimulatedPosition, shownRotation);
        ReportBelow(SceneObject.Node);
    }

    /// <summary>The simulation wakes a body that gets a speed only with the next step.</summary>
    void MarkAwake(Vector3 speed)
    {
        if (speed != default)
            isAsleep = false;
    }

    static Vector3 Divide(Vector3 value, Vector3 by) => new(
        by.X == 0 ? 0 : value.X / by.X, by.Y == 0 ? 0 : value.Y / by.Y, by.Z == 0 ? 0 : value.Z / by.Z);
}
