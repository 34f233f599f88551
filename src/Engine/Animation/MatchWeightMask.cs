using System.Numerics;

namespace Kelmo.Engine;

/// <summary>How much of a target's place and rotation counts.</summary>
public readonly record struct MatchWeightMask(Vector3 Position, float Rotation);
