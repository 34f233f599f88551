namespace Kelmo.Engine;

/// <summary>Reads the value that a tween changes.</summary>
public delegate T Getter<out T>();
