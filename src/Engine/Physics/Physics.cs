using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Questions to the world of colliders, and its settings. Objects count where they stand now, also when they were moved
/// in this frame. Layer masks have one bit a layer.
/// </summary>
public static partial class Physics
{
    /// <summary>Layer 2 alone, which queries pass over unless told otherwise.</summary>
    public const int IgnoredLayers = 1 << 2;

    public const int DefaultLayers = ~IgnoredLayers;

    public const int AllLayers = -1;

    const int MostSubdivisions = 16;

    public static Vector3 Gravity
    {
        get => Settings.Gravity;
        set
        {
            if (Settings.Gravity == Maths.Finite(value))
                return;
            Settings.Gravity = value;
            Scene.WakeFalling();
        }
    }

    public static float ContactOffset
    {
        get => Settings.ContactOffset;
        set => Settings.ContactOffset = value;
    }

    /// <summary>For bodies made from now on.</summary>
    public static float SleepThreshold
    {
        get => Settings.SleepThreshold;
        set => Settings.SleepThreshold = Maths.Finite(value);
    }

    public static bool QueriesHitTriggers
    {
        get => Settings.QueriesHitTriggers;
        set => Settings.QueriesHitTriggers = value;
    }

    /// <summary>Whether rays hit the triangles of a mesh also from behind.</summary>
    public static bool QueriesHitBackfaces
    {
        get => Settings.QueriesHitBackfaces;
        set => Settings.QueriesHitBackfaces = value;
    }

    public static float BounceThreshold
    {
        get => Settings.BounceThreshold;
        set => Settings.BounceThreshold = value;
    }

    public static int SolverIterations
    {
        get => Settings.SolverIterations;
        set => Settings.SolverIterations = value;
    }

    public static int SolverVelocityIterations
    {
        get => Settings.SolverVelocityIterations;
        set => Settings.SolverVelocityIterations = value;
    }

    public static PhysicsSceneHandle DefaultScene => new(1);

    /// <summary>Whether each fixed step also moves the bodies; else <see cref="Simulate"/> does.</summary>
    public static bool AutoSimulation
    {
        get => Settings.AutoSimulation;
        set => Settings.AutoSimulation = value;
    }

    /// <summary>When off, queries see objects where the last step or <see cref="SyncTransforms"/> found them.</summary>
    public static bool AutoSyncTransforms
    {
        get => Settings.AutoSyncTransforms;
        set => Settings.AutoSyncTransforms = value;
    }

    public static bool ReuseCollisions
    {
        get => Settings.ReuseCollisions;
        set => Settings.ReuseCollisions = value;
    }

    public static float InterCollisionDistance
    {
        get => Settings.InterCollisionDistance;
        set => Settings.InterCollisionDistance = value;
    }

    public static float InterCollisionStiffness
    {
        get => Settings.InterCollisionStiffness;
        set => Settings.InterCollisionStiffness = value;
    }

    public static bool InterCollisionSettings
    {
        get => Settings.InterCollisionSettings;
        set => Settings.InterCollisionSettings = value;
    }

    static PhysicsSettings Settings => Runtime.Current.PhysicsSettings;

    static PhysicsScene Scene => Runtime.Current.Physics;

    public static void IgnoreCollision(Collider first, Collider second, bool ignore = true) =>
        Scene.Rules.IgnorePair(first, second, ignore);

    public static void IgnoreLayerCollision(int first, int second, bool ignore = true) =>
        Scene.Rules.IgnoreLayers(Layer(first), Layer(second), ignore);

    public static bool IsLayerCollisionIgnored(int first, int second) =>
        Scene.Rules.AreLayersIgnored(Layer(first), Layer(second));

    /// <summary>Moves all bodies by some seconds.</summary>
    public static void Simulate(float step) => Scene.Step(step);

    public static void SyncTransforms() => Scene.Sync();

    /// <summary>
    /// Whether two colliders would overlap if they stood there, and how the first gets out on the shortest way.
    /// </summary>
    public static bool Penetration(
        Collider first, Vector3 firstPosition, Quaternion firstRotation,
        Collider second, Vector3 secondPosition, Quaternion secondRotation,
        out Vector3 direction, out float distance)
    {
        (direction, distance) = (default, 0);
        var (partA, partB) = (first.MakePart(), second.MakePart());
        if (partA is not ConvexPart && partB is ConvexPart)
        {
            var isIn = Penetration(
                second, secondPosition, secondRotation, first, firstPosition, firstRotation,
                out direction, out distance);
            direction = -direction;
            return isIn;
        }

        if (partA is not ConvexPart convex || partB == null)
            return false;
        var back = Quaternion.Conjugate(secondRotation);
        var probe = new Probe<ConvexPart>(
            convex, Vector3.Transform(firstPosition - secondPosition, back), back * firstRotation);
        if (!partB.Penetrates(probe, out direction, out distance))
            return false;
        direction = Vector3.Transform(direction, secondRotation);
        return true;
    }

    /// <summary>
    /// The point of the collider, if it stood there, that is nearest to a point; that point itself when inside.
    /// </summary>
    public static Vector3 ClosestPoint(Vector3 point, Collider collider, Vector3 position, Quaternion rotation)
    {
        if (collider.MakePart() is not { } part)
            return point;
        var inside = Vector3.Transform(point - position, Quaternion.Conjugate(rotation));
        return position + Vector3.Transform(part.ClosestPoint(inside), rotation);
    }

    /// <summary>
    /// For worlds divided into regions. This one is searched through a tree that keeps itself in order.
    /// </summary>
    public static void RebuildRegions(Bounds bounds, int subdivisions) =>
        ArgumentOutOfRangeException.ThrowIfGreaterThan(
            (uint)subdivisions, (uint)MostSubdivisions, nameof(subdivisions));

    static int Layer(int layer) => (uint)layer < Layers.Count
        ? layer
        : throw new ArgumentOutOfRangeException(nameof(layer), layer, "a layer is 0 to 31");

    /// <summary>The search, with everything moved since the last query in its place.</summary>
    static ColliderSearch Search()
    {
        if (Settings.AutoSyncTransforms)
            Scene.Sync();
        return Scene.Search;
    }
}
