namespace Kelmo.Engine;

/// <summary>Stands for a graph of motions. Animators here have none, so it is always empty.</summary>
public readonly record struct GraphHandle(int Id);
