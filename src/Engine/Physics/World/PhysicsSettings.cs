using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// What <see cref="Physics"/> reads and writes. The last five are kept for callers and change nothing.
/// </summary>
internal sealed class PhysicsSettings
{
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);
    public float SleepThreshold { get; set; } = 0.005f;
    public bool QueriesHitTriggers { get; set; } = true;
    public bool QueriesHitBackfaces { get; set; }
    public int SolverIterations { get; set; } = 6;
    public int SolverVelocityIterations { get; set; } = 4;
    public bool AutoSimulation { get; set; } = true;
    public bool AutoSyncTransforms { get; set; } = true;
    public float ContactOffset { get; set; } = 0.01f;
    public float BounceThreshold { get; set; } = 2;
    public bool ReuseCollisions { get; set; } = true;
    public float InterCollisionDistance { get; set; }
    public float InterCollisionStiffness { get; set; }
    public bool InterCollisionSettings { get; set; }
}
