using System.Numerics;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>The simulated world: bodies, the search tree of all colliders, triggers.</summary>
internal sealed class PhysicsScene
{
    /// <summary>Longer ones let bodies fall through each other.</summary>
    const float LongestPart = 1 / 60f;

    /// <summary>Rounding must not put behind a mesh what is stopped at it.</summary>
    const float FrontGap = 0.001f;

    /// <summary>
    /// Meshes see a body's middle so far higher: what a script puts exactly onto a ground lies before it, however the place is
    /// rounded.
    /// </summary>
    const float Clearance = 0.0005f;

    const float LongestStep = 10;
    const int MostIterations = 255;

    readonly Runtime runtime;
    readonly World world = new();
    readonly List<Rigidbody> bodies = [];
    readonly Action<Node> follow;
    readonly Action<Node> passOver;
    readonly TriggerWatch triggerWatch;
    Vector3 clearance;

    /// <summary>When gravity turns, a way begins where meshes saw the body last: a wall may lie between the two.</summary>
    Vector3 clearanceBefore = new(0, Clearance, 0);

    public PhysicsScene(Runtime runtime)
    {
        this.runtime = runtime;
        Search = new ColliderSearch(world.DynamicTree);
        Rules = new PairRules(world);
        triggerWatch = new TriggerWatch(this);
        PointerDrag = new PointerDrag(this);
        world.BroadPhaseFilter = Rules;
        runtime.Canvases.NearestCollider = DistanceAlong;
        follow = Follow;
        passOver = static node => _ = node.World;
    }

    public ColliderSearch Search { get; }

    public PairRules Rules { get; }

    public PointerDrag PointerDrag { get; }

    /// <summary>Colliders in the world that are triggers.</summary>
    public HashSet<Collider> Triggers { get; } = [];

    /// <summary>The object's colliders and body follow it from now on.</summary>
    public void Expect(Node node) => node.Watch(MoveWatch.Collider);

    /// <summary>Every object moved or changed since the last call counts from now on.</summary>
    public void Sync()
    {
        runtime.Moves.Drain(MoveWatch.Collider, follow);
        foreach (var body in bodies)
            body.Settle();
    }

    public void Step(float duration)
    {
        if (!(duration is > 0 and <= LongestStep))
            throw new ArgumentOutOfRangeException(
                nameof(duration), duration, $"a step lasts up to {LongestStep} seconds");
        Sync();
        if (bodies.Count > 0)
            Simulate(duration);
        triggerWatch.Update();
    }

    /// <summary>Places interpolated bodies for this frame, some way between the last two fixed steps.</summary>
    public void ShowBodies(float fraction)
    {
        if (!bodies.Exists(static body => body.Interpolation != BodyInterpolation.None))
            return;

        // Not every frame has a fixed step: what scripts have moved since the last one must not be passed over.
        Sync();
        var hasMoved = false;
        foreach (var body in bodies)
            hasMoved |= body.Show(fraction);
        if (hasMoved)
            runtime.Moves.Drain(MoveWatch.Collider, passOver);
    }

    /// <summary>Gravity has changed: what rested may have to fall another way.</summary>
    public void WakeFalling()
    {
        foreach (var body in bodies)
            if (body.UseGravity)
                body.WakeUp();
    }

    public RigidBody AddBody(Rigidbody body)
    {
        bodies.Add(body);
        return world.CreateRigidBody();
    }

    public void RemoveBody(Rigidbody body, RigidBody simulated)
    {
        bodies.Remove(body);
        world.Remove(simulated);
    }

    /// <summary>Gives the part a body that rests where the collider is put.</summary>
    public void AddResting(IColliderPart part)
    {
        var carrier = world.CreateRigidBody();
        carrier.MotionType = MotionType.Static;
        Attach(part, carrier);
    }

    public void RemoveResting(IColliderPart part)
    {
        var carrier = part.Carrier!;
        Detach(part);
        world.Remove(carrier);
    }

    public void Attach(IColliderPart part, RigidBody carrier)
    {
        if (part is ConvexPart convex)
        {
            carrier.AddShape(convex, MassInertiaUpdateMode.Preserve);
            return;
        }

        var mesh = (MeshPart)part;
        mesh.Carrier = carrier;
        world.DynamicTree.AddProxy(mesh, active: false);
    }

    public void Detach(IColliderPart part)
    {
        if (part is ConvexPart convex)
            part.Carrier!.RemoveShape(convex, MassInertiaUpdateMode.Preserve);
        else
            world.DynamicTree.RemoveProxy(part);
    }

    /// <summary>Puts a part with a resting body where its object is.</summary>
    public void Place(IColliderPart part, Node node, Quaternion rotation)
    {
        var carrier = part.Carrier!;
        if ((Vector3)carrier.Position != node.World.Translation || (Quaternion)carrier.Orientation != rotation)
        {
            // What lies on a slow floor would fall asleep on the way, and hang in the air from then on.
            foreach (var contact in carrier.Contacts)
                (contact.Body1 == carrier ? contact.Body2 : contact.Body1).SetActivationState(true);
            (carrier.Position, carrier.Orientation) = (node.World.Translation, rotation);
        }

        if (part is MeshPart mesh)
            Place(mesh, node.World);
    }

    public void Place(MeshPart mesh, in Matrix world)
    {
        mesh.Put(world);
        Update(mesh);
    }

    /// <summary>
    /// Behind a triangle nothing holds a body: where the middle of one of its colliders has come through the front of a
    /// mesh, it goes back to there.
    /// </summary>
    /// <param name="goesOn">
    /// Whether more of the step follows, in which the mesh slows the body. Before the next step scripts may put either
    /// elsewhere, or let the two pass.
    /// </param>
    public void StopAtMesh(ConvexPart part, Vector3 from, bool goesOn)
    {
        var body = part.RigidBody!;
        from += clearanceBefore;
        var to = part.MiddleAt(body.Position, body.Orientation) + clearance;
        if (Search.FindFront(part.Collider, Rules, from, to, out var place, out var normal) is not { } mesh)
            return;

        // In a narrow corner the gap to one side leads through the other.
        var back = place + normal * FrontGap;
        if (Search.FindFront(part.Collider, Rules, from, back, out _, out _) != null)
            back = from;
        body.Position += Allowed(body.AllowedMotion, back - to);
        if (goesOn)
            world.RegisterContact(
                mesh.FirstId + (ulong)mesh.Tree.Count, part.ShapeId, mesh.Carrier!, body, place, place, normal);
    }

    /// <summary>The part's bounds have changed.</summary>
    public void Update(IColliderPart part) => world.DynamicTree.Update(part);

    /// <summary>The simulation itself keeps to the free axes, but goes wherever it is put.</summary>
    static JVector Allowed(MotionAxes axes, Vector3 way) => new(
        (axes & MotionAxes.LinearX) == 0 ? 0 : way.X,
        (axes & MotionAxes.LinearY) == 0 ? 0 : way.Y,
        (axes & MotionAxes.LinearZ) == 0 ? 0 : way.Z);

    static void Follow(Node node)
    {
        _ = node.World;
        var parts = node.Owner.Parts;
        foreach (var part in parts)
            (part as Rigidbody)?.Follow();
        foreach (var part in parts)
            (part as Collider)?.Follow();
    }

    void Simulate(float duration)
    {
        var settings = runtime.PhysicsSettings;
        world.Gravity = settings.Gravity;
        clearance = Maths.SafeNormalize(settings.Gravity) * -Clearance;
        world.SolverIterations = (
            Math.Clamp(settings.SolverIterations, 1, MostIterations),
            Math.Clamp(settings.SolverVelocityIterations, 0, MostIterations));
        var parts = (int)MathF.Ceiling(duration / LongestPart - 0.001f);
        foreach (var body in bodies)
            body.BeginStep(duration);
        for (var i = 0; i < parts; i++)
        {
            foreach (var body in bodies)
                body.ApplyForces(duration / parts);
            // The part before decides who falls asleep in this one: scripts must not take a floor away between the two.
            world.AllowDeactivation = i > 0 || parts == 1;
            world.Step(duration / parts, multiThread: false);
            foreach (var body in bodies)
                body.TakeMeshesAlong();
            foreach (var body in bodies)
                body.StopAtMeshes(goesOn: i < parts - 1);
            clearanceBefore = clearance;
        }

        foreach (var body in bodies)
            body.EndStep();
        foreach (var body in bodies)
            body.KeepPlace();
        foreach (var body in bodies)
            body.PlaceMeshes();

        // What the simulation has moved is in its place already.
        runtime.Moves.Drain(MoveWatch.Collider, passOver);
    }

    /// <summary>All colliders here are solid.</summary>
    float DistanceAlong(Ray ray, BlockingObjects kinds)
    {
        if (!kinds.HasFlag(BlockingObjects.Solid))
            return float.PositiveInfinity;
        Sync();
        return Search.RayCast(
            ray.Origin, ray.Direction, float.PositiveInfinity, new QueryFilter(Physics.DefaultLayers), out var hit)
            ? hit.Distance : float.PositiveInfinity;
    }
}
