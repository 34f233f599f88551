using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A way between two places where nobody can walk, such as a jump over a gap.</summary>
/// <param name="Width">Across its direction, so that people need not go one behind the other.</param>
/// <param name="Cost">What a metre counts for, compared with one on foot; below 0 as much.</param>
public readonly record struct NavigationLink(Vector3 Start, Vector3 End, float Width, bool IsTwoWay, float Cost);
