namespace Kelmo.Engine;

/// <summary>How a collider's surface slides and bounces. The stronger of two touching surfaces counts.</summary>
public sealed class PhysicsMaterial : EngineObject
{
    /// <summary>0 is ice.</summary>
    public float Friction { get; set; } = 0.6f;

    /// <summary>0 stays down, 1 comes back to the height from which it fell.</summary>
    public float Bounciness { get; set; }

    private protected override EngineObject Duplicate() => Clone();

    internal PhysicsMaterial Clone() => new() { Name = Name, Friction = Friction, Bounciness = Bounciness };
}
