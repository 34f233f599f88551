namespace Kelmo.Engine;

/// <summary>Stands for the one simulated world.</summary>
public readonly record struct PhysicsSceneHandle(int Id);
