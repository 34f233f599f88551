using System.Numerics;

namespace Kelmo;

/// <summary>In the space of the parent; angles in degrees.</summary>
readonly record struct HudPose(Vector3 Position, Vector3 Scale, Vector3 Angles);
