namespace Kelmo.Engine;

/// <summary>Takes each new value of a tween.</summary>
public delegate void Setter<in T>(T value);
