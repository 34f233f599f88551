using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Light from all sides as nine colours: the average, one for each axis, five for what lies between them.</summary>
public readonly record struct LightProbe(
    Vector3 Average, Vector3 Y, Vector3 Z, Vector3 X, Vector3 XY, Vector3 YZ, Vector3 ZZ, Vector3 XZ, Vector3 XXYY);
