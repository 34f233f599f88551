/*
 * Answers ray, sweep, overlap and nearest-point queries against one convex collider, and hands the
 * physics library its support points. Two transforms stack up: the part's place and turn within
 * the body, set by Put and shifted by CountFrom, and the body's own position and orientation.
 * SupportMap and GetCenter already apply the first, so queries that give the part itself to
 * NarrowPhase pass the second alone. Derived shapes supply Centre and Farthest in their own space,
 * free of both.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Kelmo.Engine;

/// <summary>A collider without hollows, at its place in a body.</summary>
internal abstract class ConvexPart(Collider collider) : RigidBodyShape, IColliderPart
{
    /// <summary>
    /// Equals Origin after Put, and Origin less the centre of mass after CountFrom.
    /// </summary>
    Vector3 place;
    Quaternion turn = Quaternion.Identity;
    bool isTurned;

    public Collider Collider => collider;

    public RigidBody? Carrier => RigidBody;

    /// <summary>Where the shape's own origin lies in the body.</summary>
    public Vector3 Origin { get; private set; }

    public Quaternion Turn => turn;

    private protected Vector3 Place => place;

    /// <summary>
    /// Without a body the part stands at the world's zero, unturned, so place and turn alone put it
    /// in the world.
    /// </summary>
    Vector3 Position => RigidBody?.Position ?? JVector.Zero;

    Quaternion Rotation => RigidBody?.Orientation ?? JQuaternion.Identity;

    /// <summary>
    /// Sets the place back to the full origin, which undoes an earlier CountFrom.
    /// </summary>
    public void Put(Vector3 origin, Quaternion newTurn)
    {
        (Origin, place) = (origin, origin);
        (turn, isTurned) = (newTurn, newTurn != Quaternion.Identity);
    }

    /// <summary>Simulated bodies count places from their centre of mass.</summary>
    public void CountFrom(Vector3 centreOfMass) => place = Origin - centreOfMass;

    /// <summary>The shape's middle in the world while the body is there.</summary>
    public Vector3 MiddleAt(Vector3 position, Quaternion rotation)
    {
        GetCenter(out var middle);
        return position + Vector3.Transform(middle, rotation);
    }

    /// <summary>
    /// Leaves out the turn because SupportMap applies it; adding it here would turn the shape
    /// twice.
    /// </summary>
    public Probe<ConvexPart> AsProbe() => new(this, Position, Rotation);

    /// <summary>Volume, centre, and the inertia about it for a mass of 1, in the shape's own space.</summary>
    public abstract MassShape Measure();

    /// <summary>
    /// The direction goes back into the shape's own space and the answer forward again. Unturned, a
    /// place of (5, 0, 0) and a farthest point of (1, 0, 0) give (6, 0, 0).
    /// </summary>
    public sealed override void SupportMap(in JVector direction, out JVector result) => result = isTurned
        ? Vector3.Transform(Farthest(Vector3.Transform(direction, Quaternion.Conjugate(turn))), turn) + place
        : Farthest(direction) + place;

    public sealed override void GetCenter(out JVector point) => point = place + Vector3.Transform(Centre, turn);

    public bool RayCast(Vector3 origin, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 normal)
    {
        // The right factor acts first: the shape's turn, then the body's. The place is counted in
        // body space, so below it takes the body's rotation alone.
        var rotation = isTurned ? Rotation * turn : Rotation;
        var back = Quaternion.Conjugate(rotation);
        var centre = Position + Vector3.Transform(place, Rotation);
        if (!OwnRayCast(
            Vector3.Transform(origin - centre, back), Vector3.Transform(direction, back), ref distance, out normal))
            return false;
        normal = Vector3.Transform(normal, rotation);
        return true;
    }

    public bool Sweep<T>(
        in Probe<T> probe, Vector3 direction, bool hitsBacks, ref float distance, out Vector3 point, out Vector3 normal)
        where T : ISupportMappable
    {
        (point, normal) = (default, default);
        var isHit = NarrowPhase.Sweep(
            probe.Shape, this, probe.Rotation, Rotation, probe.Position, Position, direction, JVector.Zero,
            out _, out var touched, out var towards, out var at);
        // Negated as a whole so that a NaN is turned down as well. A touch at 0 is one at the
        // start and does not count.
        if (!isHit || !(at > 0 && at < distance) || towards == JVector.Zero)
            return false;
        (distance, point, normal) = (at, touched, -(Vector3)towards);
        return true;
    }

    public bool Overlaps<T>(in Probe<T> probe) where T : ISupportMappable =>
        NarrowPhase.Overlap(probe.Shape, this, probe.Rotation, Rotation, probe.Position, Position);

    public bool Penetrates<T>(in Probe<T> probe, out Vector3 direction, out float distance) where T : ISupportMappable
    {
        var isIn = NarrowPhase.MprEpa(
            probe.Shape, this, probe.Rotation, Rotation, probe.Position, Position,
            out _, out _, out var normal, out distance);
        direction = isIn ? -(Vector3)normal : default;
        return isIn;
    }

    public Vector3 ClosestPoint(Vector3 point) =>
        NarrowPhase.Distance(
            SupportPrimitives.CreatePoint(), this, JQuaternion.Identity, Rotation, point, Position,
            out _, out var nearest, out _, out _)
            ? nearest
            : point;

    private protected abstract Vector3 Centre { get; }

    /// <summary>The point that lies farthest in a direction.</summary>
    private protected abstract Vector3 Farthest(Vector3 direction);

    private protected virtual bool OwnRayCast(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        // The ray is already in the shape's own space, so Bare stands in for the part, whose
        // SupportMap would apply place and turn a second time.
        if (!NarrowPhase.RayCast(new Bare(this), origin, direction, out var at, out var found)
            || found == JVector.Zero || !(at < distance))
            return false;
        (distance, normal) = (at, found);
        return true;
    }

    /// <summary>The shape without its place in the body.</summary>
    readonly struct Bare(ConvexPart part) : ISupportMappable
    {
        public void SupportMap(in JVector direction, out JVector result) => result = part.Farthest(direction);

        public void GetCenter(out JVector point) => point = part.Centre;
    }
}
