namespace Kelmo.Engine;

/// <summary>Which tangents of a key reach as far as their weight says; the others reach a third of the way.</summary>
[Flags]
public enum WeightedMode
{
    None = 0,
    In = 1,
    Out = 2,
    Both = In | Out,
}
