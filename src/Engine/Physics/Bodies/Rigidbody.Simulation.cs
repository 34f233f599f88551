/*
 * Ties an object of the scene to a simulated body and keeps the two in agreement. The simulation
 * places a body by its centre of mass, so Put and SimulatedPosition convert from and to the
 * object's origin. BeginStep notes the starting pose and carries out or prepares move orders,
 * ApplyForces turns gathered forces into speed, and EndStep clears them and shows the result.
 * Changes to shapes or mass only set isMassOld, and Settle later does the work once. The last
 * shown pose is remembered, so that Follow can tell a script's move from the body's own.
 */
using System.Numerics;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

public partial class Rigidbody
{
    /// <summary>
    /// Settle holds each part of the inertia between these two.
    /// </summary>
    const float LeastInertia = 1e-9f;
    const float MostInertia = 1e15f;

    readonly List<Collider> colliders = [];
    RigidBody? simulated;

    MassShape shape;
    bool isMassOld = true;
    Vector3? ownCentre;
    bool hasOwnInertia;
    /// <summary>
    /// From the object's origin along its axes, with the scale already in it, whereas ownCentre is
    /// without scale.
    /// </summary>
    Vector3 centre;
    Vector3 inertia = Vector3.One;
    Quaternion inertiaAxes = Quaternion.Identity;
    /// <summary>
    /// The scale for which parts and mass were last worked out; Follow compares it with the present
    /// one.
    /// </summary>
    Vector3 builtScale = Vector3.One;

    // Where the object stood when the two last agreed: any other place has been set by a script.
    Vector3 shownPosition;
    Quaternion shownRotation;
    (Vector3 Position, Quaternion Rotation) before;
    /// <summary>
    /// Orders from MovePosition and MoveRotation; null means none, and then that half of the pose
    /// stays as it was when the step began.
    /// </summary>
    Vector3? targetPosition;
    Quaternion? targetRotation;
    /// <summary>
    /// What was last asked for by a script, so that IsSleeping is right before the next step; null
    /// leaves the answer to the simulation.
    /// </summary>
    bool? isAsleep;

    // Where the simulated body stood before the present part of a step.
    (Vector3 Position, Quaternion Rotation) partStart;

    static PhysicsScene Scene => Runtime.Current.Physics;

    /// <summary>
    /// A centre of mass at (0, 3, 0) with an unturned centre of (0, 1, 0) gives an origin of (0, 2,
    /// 0).
    /// </summary>
    Vector3 SimulatedPosition => simulated!.Position - (JVector)Vector3.Transform(centre, simulated.Orientation);

    /// <summary>
    /// Looks at the node itself before its parents, so the nearest running body wins.
    /// </summary>
    internal static Rigidbody? Above(Node node)
    {
        for (var at = node; at != null; at = at.Parent)
            foreach (var part in at.Owner.Parts)
                if (part is Rigidbody { IsRunning: true } body)
                    return body;
        return null;
    }

    /// <summary>
    /// Needs a running body and a collider whose part is already made. The mass is only marked, so
    /// many colliders taken in a row cost one Settle.
    /// </summary>
    internal void Take(Collider collider)
    {
        colliders.Add(collider);
        Scene.Attach(collider.Part!, simulated!);
        isMassOld = true;
    }

    internal void Release(Collider collider)
    {
        colliders.Remove(collider);
        Scene.Detach(collider.Part!);
        isMassOld = true;
    }

    /// <summary>Puts a collider's part where its object is within the body.</summary>
    internal void Place(Collider collider)
    {
        var node = collider.SceneObject.Node;
        if (collider.Part is MeshPart mesh)
        {
            Follow(); // A script may have moved both, and the body's turn would come later.
            Scene.Place(mesh, Simulated(node));
            return;
        }

        // Step by step instead of through the world, whose rounding would change the shape of a moving body.
        var (place, turn) = (collider.Origin, Quaternion.Identity);
        // Climbs up to the body's node, whose own scale comes in last through builtScale. A point
        // (1, 0, 0) in a child moved by (0, 2, 0) becomes (1, 2, 0), and (2, 4, 0) if the body is
        // scaled by 2. The collider must be on or below the body, or the climb runs out of
        // parents.
        for (var at = node; at != SceneObject.Node; at = at.Parent!)
            (place, turn) = (Vector3.Transform(place, at.LocalMatrix()), at.LocalRotation * turn);
        var part = (ConvexPart)collider.Part!;
        // A part that has not moved within the body leaves the mass as it is.
        if (part.Origin == place * builtScale && part.Turn == turn)
            return;
        part.Put(place * builtScale, turn);
        isMassOld = true;
    }

    /// <summary>A script has moved the object: the body follows.</summary>
    internal void Follow()
    {
        if (simulated == null)
            return;
        var node = SceneObject.Node;
        var (position, rotation) = (node.World.Translation, node.WorldRotation);
        var scale = Maths.LossyScale(node.World, rotation);
        // Measured against the size of the scale, so rounding does not rebuild the mass: at (1, 1,
        // 1) differences up to about 0.00017 pass.
        if (Vector3.Distance(scale, builtScale) > 1e-4f * scale.Length())
        {
            (builtScale, isMassOld) = (scale, true);
            ReportBelow(node);
        }

        // Exact comparison works here because Show stores the pose as read back from the node.
        if (!float.IsFinite(position.LengthSquared()) || (position == shownPosition && rotation == shownRotation))
            return;
        // Only the half that was changed comes from the object. The other comes from the
        // simulation, since an interpolated object lags behind and would pull the body back.
        var newPosition = position == shownPosition ? SimulatedPosition : position;
        var newRotation = rotation == shownRotation ? simulated.Orientation : (JQuaternion)rotation;
        Put(newPosition, newRotation);
        (shownPosition, shownRotation) = (position, rotation);
        // Interpolation starts anew from here, so the object does not glide over from its old
        // place.
        before = (newPosition, newRotation);
    }

    /// <summary>Works out anew how the mass is spread, after shapes came, went or moved.</summary>
    internal void Settle()
    {
        if (!isMassOld || simulated == null)
            return;
        isMassOld = false;
        // Must be read before the centre changes, as it is worked out from the old one. The Put at
        // the end then keeps the origin where it was.
        var position = SimulatedPosition;
        var parts = colliders.Select(static collider => collider.Part).OfType<ConvexPart>().ToArray();
        // Triggers add no mass, but stay among the parts, whose offsets are all counted anew
        // below.
        shape = MassShape.Combine(parts.Where(static part => !part.Collider.IsTrigger)
            .Select(static part => part.Measure().Placed(part.Origin, part.Turn)));
        // Without an own centre the product is null, and the centre of the shapes is used, which
        // has the scale in it already.
        centre = ownCentre * builtScale ?? shape.Centre;
        if (!hasOwnInertia)
            (inertia, inertiaAxes) = Weighted(shape.Principal());
        // Shapes beyond all measure would have an inertia that nobody can compute with.
        inertia = Vector3.ClampNative(inertia, new Vector3(LeastInertia), new Vector3(MostInertia));
        var axes = JMatrix.CreateFromQuaternion(inertiaAxes);
        // Turns the inertia from its own axes to those of the body. The result is symmetric, so
        // six numbers describe it.
        var tensor = JMatrix.MultiplyTransposed(axes * MassShape.Diagonal(inertia.X, inertia.Y, inertia.Z), axes);
        simulated.SetMassInertia(
            new JSymmetricMatrix(tensor.M11, tensor.M12, tensor.M13, tensor.M22, tensor.M23, tensor.M33), mass);
        foreach (var part in parts)
        {
            part.CountFrom(centre);
            Scene.Update(part);
        }

        Put(position, simulated.Orientation);
    }

    internal void BeginStep(float duration)
    {
        if (simulated == null)
            return;
        isAsleep = null;
        // Serves as the start for interpolation, as the missing half of a move order, and as the
        // place to return to if the step ends in numbers that are not finite.
        before = (SimulatedPosition, simulated.Orientation);
        if (simulated.AffectedByGravity != UseGravity)
        {
            simulated.AffectedByGravity = UseGravity;
            // A body asleep in mid-air would otherwise not begin to fall.
            simulated.SetActivationState(true);
        }

        // The threshold is half the square of a speed, so 0.005 means a speed of 0.1.
        var speed = MathF.Sqrt(2 * MathF.Max(SleepThreshold, 0));
        simulated.DeactivationThreshold = (speed, speed);
        if (targetPosition == null && targetRotation == null)
        {
            // From now on the object is shown where the last order has taken it.
            SceneObject.Node.Mover = null;
            return;
        }

        var (position, rotation) = (targetPosition ?? before.Position, targetRotation ?? before.Rotation);
        if (!isKinematic)
        {
            (targetPosition, targetRotation) = (null, null);
            // A body that is not kinematic is put there at once and keeps its speed. A kinematic
            // one keeps its orders until EndStep.
            Put(position, rotation);
            return;
        }

        // The centre of mass travels; the end is set exactly afterwards.
        var end = position + Vector3.Transform(centre, rotation);
        // The speed that covers the way in just this step: 0.1 in 0.02 seconds is 5 a second.
        simulated.Velocity = (end - (Vector3)simulated.Position) / duration;
        simulated.AngularVelocity = AngularWay(before.Rotation, rotation) / duration;
    }

    internal void ApplyForces(float duration)
    {
        if (simulated == null)
            return;
        // Noted even for a sleeping body, which may be woken during this part and then be checked
        // by StopAtMeshes.
        partStart = (simulated.Position, simulated.Orientation);
        if (!simulated.IsActive || isKinematic)
            return;
        // Drag counts for a second, so 0.5 over 0.02 seconds takes a share of 0.01.
        simulated.Damping = (Math.Clamp(Drag * duration, 0, 1), Math.Clamp(AngularDrag * duration, 0, 1));
        if (force == default && torque == default && simulated.AngularVelocity.Length() <= MaxAngularVelocity)
            return;
        var speed = (Vector3)simulated.Velocity + force * (duration / mass);
        var spin = (Vector3)simulated.AngularVelocity;
        if (torque != default)
            spin += Turned(torque, static (value, inertia) => value / inertia) * duration;
        // Shortens the spin but keeps its axis: 100 with a limit of 50 is halved.
        if (spin.Length() > MaxAngularVelocity)
            spin *= MaxAngularVelocity / spin.Length();
        (simulated.Velocity, simulated.AngularVelocity) = (speed, spin);
    }

    /// <summary>What rides on a mesh must not be stopped where that stood before this part of a step.</summary>
    internal void TakeMeshesAlong()
    {
        // Once BeginStep has run, only a kinematic body still has orders.
        if (targetPosition == null && targetRotation == null)
            return;
        foreach (var collider in colliders)
        {
            if (collider.Part is not MeshPart mesh)
                continue;
            mesh.Move(Simulated(collider.SceneObject.Node));
            Scene.Update(mesh);
        }
    }

    internal void StopAtMeshes(bool goesOn)
    {
        if (simulated is not { IsActive: true } || isKinematic)
            return;
        // Compares with partStart, so ApplyForces must have run in the same part of the step.
        foreach (var collider in colliders)
            if (collider.Part is ConvexPart part)
                Scene.StopAtMesh(part, part.MiddleAt(partStart.Position, partStart.Rotation), goesOn);
    }

    internal void EndStep()
    {
        if (simulated == null)
            return;
        (force, torque) = (default, default);
        if (isKinematic && (targetPosition != null || targetRotation != null))
        {
            // The speeds reach the target only up to rounding, so it is set exactly, and the body
            // then rests until the next order.
            Put(targetPosition ?? before.Position, targetRotation ?? before.Rotation);
            (simulated.Velocity, simulated.AngularVelocity) = (default, default);
            (targetPosition, targetRotation) = (null, null);
        }

        var (position, rotation) = (SimulatedPosition, (Quaternion)simulated.Orientation);
        // One component that is not finite spoils the whole sum, so a single test covers all
        // seven.
        if (!float.IsFinite(position.LengthSquared() + rotation.LengthSquared()))
        {
            EngineLog.Write($"{this} was thrown out of the world and is put back", LogKind.Error);
            Put(before.Position, before.Rotation);
            (Velocity, AngularVelocity) = (default, default);
            return;
        }

        // An interpolated body is shown by Show(fraction) instead.
        if (Interpolation == BodyInterpolation.None && (position, rotation) != before)
            Show(position, rotation);
    }

    /// <summary>A body above may have taken this object along: only a kinematic one goes with it.</summary>
    internal void KeepPlace()
    {
        var node = SceneObject.Node;
        // The body above goes first, since putting it right moves this node too.
        if (node.Parent is { } parent)
            Above(parent).OrNull()?.KeepPlace();
        if (simulated == null || (node.World.Translation == shownPosition && node.WorldRotation == shownRotation))
            return;
        if (isKinematic)
            Follow();
        else
            Show(SimulatedPosition, simulated.Orientation);
    }

    internal void PlaceMeshes()
    {
        foreach (var collider in colliders)
            if (collider.Part is MeshPart mesh)
                Scene.Place(mesh, Simulated(collider.SceneObject.Node));
    }

    /// <summary>Answers whether the object has moved.</summary>
    internal bool Show(float fraction)
    {
        if (simulated == null || Interpolation == BodyInterpolation.None)
            return false;
        var (position, rotation) = (SimulatedPosition, (Quaternion)simulated.Orientation);
        if (Interpolation == BodyInterpolation.Interpolate)
        {
            // Fraction 0 shows the start of the last step and 1 its end, so the object lags by up
            // to one step.
            position = Vector3.Lerp(before.Position, position, fraction);
            rotation = Quaternion.Slerp(before.Rotation, rotation, fraction);
        }
        else if (simulated.IsActive)
        {
            // Carries the position on at the present speed; the rotation is not carried on.
            position += (Vector3)simulated.Velocity * (float)Runtime.Current.Clock.SinceFixedStep;
        }

        if (position == shownPosition && rotation == shownRotation)
            return false;
        Show(position, rotation);
        return true;
    }

    private protected override void OnActivated()
    {
        var node = SceneObject.Node;
        // Comes first, because ApplySettings does nothing without a simulated body and Put needs
        // one.
        simulated = Scene.AddBody(this);
        (builtScale, isMassOld) = (Maths.LossyScale(node.World, node.WorldRotation), true);
        ApplySettings();
        (shownPosition, shownRotation) = (node.World.Translation, node.WorldRotation);
        before = (shownPosition, shownRotation);
        Put(shownPosition, shownRotation);
        if (!isKinematic)
            (simulated.Velocity, simulated.AngularVelocity) = (velocity, angularVelocity);
        Scene.Expect(node);
        ReportBelow(node);
    }

    /// <summary>
    /// The speeds are read while the simulated body still exists, and kept for OnActivated to give
    /// back.
    /// </summary>
    private protected override void OnDeactivated()
    {
        (velocity, angularVelocity) = (Velocity, AngularVelocity);
        // What the next step should have done is not made up for when the object comes back.
        (force, torque, targetPosition, targetRotation, isAsleep) = (default, default, null, null, null);
        // Loops over a copy, so colliders can leave the list meanwhile.
        foreach (var collider in colliders.ToArray())
            collider.TakeOut();
        Scene.RemoveBody(this, simulated!);
        simulated = null;
        ReportBelow(SceneObject.Node);
    }

    /// <summary>The colliders below get another body, or another place in this one.</summary>
    static void ReportBelow(Node node)
    {
        node.Report(MoveWatch.Collider);
        foreach (var child in node.Children)
            ReportBelow(child);
    }

    /// <summary>The rotation from one pose to the other, as an axis as long as the angle in radians.</summary>
    static Vector3 AngularWay(Quaternion from, Quaternion to)
    {
        var way = to * Quaternion.Conjugate(from);
        // A quaternion and its negative are the same rotation; this one takes the shorter way, so
        // 270 degrees become 90 the other way.
        if (way.W < 0)
            way = -way;
        var axis = new Vector3(way.X, way.Y, way.Z);
        // A quarter turn has about 0.707 for both length and W, which gives 1.571.
        return Maths.SafeNormalize(axis) * (2 * MathF.Atan2(axis.Length(), way.W));
    }

    (Vector3 Values, Quaternion Axes) Weighted((Vector3 Values, Quaternion Axes) unit) =>
        (Vector3.Max(unit.Values, new Vector3(1e-6f)) * mass, Maths.SafeNormalize(unit.Axes));

    /// <summary>Takes in what scripts have changed since the last step.</summary>
    void Prepare()
    {
        if (simulated != null)
            Scene.Sync();
    }

    void Put(Vector3 position, Quaternion rotation)
    {
        simulated!.Orientation = rotation;
        simulated.Position = position + Vector3.Transform(centre, rotation);
    }

    /// <summary>Where an object on or below the body stands for the simulation, however that is shown.</summary>
    Matrix Simulated(Node node)
    {
        // The way from the shown pose to the simulated one, applied to the node's world matrix.
        // Shown at (1, 0, 0) and simulated at (3, 0, 0) without a turn, each node is moved by 2
        // along X.
        var turn = (Quaternion)simulated!.Orientation * Quaternion.Conjugate(shownRotation);
        var way = Matrix.CreateFromQuaternion(turn);
        way.Translation = SimulatedPosition - Vector3.Transform(shownPosition, turn);
        return node.World * way;
    }

    void Show(Vector3 position, Quaternion rotation)
    {
        Transform.Carry(position, rotation);
        // Read back rather than taken from the arguments, as rounding on the way through the
        // parents would look to Follow like a script's move.
        var node = SceneObject.Node;
        (shownPosition, shownRotation) = (node.World.Translation, node.WorldRotation);
    }

    void Rest(bool asleep)
    {
        if (simulated == null)
            return;
        isAsleep = asleep;
        if (asleep && !isKinematic)
            (simulated.Velocity, simulated.AngularVelocity) = (default, default);
        simulated.SetActivationState(!asleep);
    }

    void ApplySettings()
    {
        if (simulated == null)
            return;
        var type = isKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        if (simulated.MotionType != type)
            simulated.MotionType = type;
        // Left over speed would make a kinematic body drift without an order.
        if (isKinematic)
            (simulated.Velocity, simulated.AngularVelocity) = (default, default);
        simulated.EnableCcd = collisionMode != CollisionMode.Discrete;
        simulated.AllowedMotion = isKinematic ? MotionAxes.All : Allowed(constraints);
    }

    /// <summary>
    /// Starts with every axis free and strikes out the frozen ones: PositionY and RotationX leave
    /// four.
    /// </summary>
    static MotionAxes Allowed(BodyConstraints frozen)
    {
        var allowed = MotionAxes.All;
        Take(BodyConstraints.PositionX, MotionAxes.LinearX);
        Take(BodyConstraints.PositionY, MotionAxes.LinearY);
        Take(BodyConstraints.PositionZ, MotionAxes.LinearZ);
        Take(BodyConstraints.RotationX, MotionAxes.AngularX);
        Take(BodyConstraints.RotationY, MotionAxes.AngularY);
        Take(BodyConstraints.RotationZ, MotionAxes.AngularZ);
        return allowed;

        void Take(BodyConstraints constraint, MotionAxes axis)
        {
            if ((frozen & constraint) != 0)
                allowed &= ~axis;
        }
    }
}
