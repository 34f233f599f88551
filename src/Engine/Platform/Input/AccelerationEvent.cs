/*
 * Pairs an acceleration with a time span; Input's list of them is empty.
 */
using System.Numerics;

namespace Kelmo.Engine;

public readonly record struct AccelerationEvent(Vector3 Acceleration, float DeltaTime);
