namespace Kelmo.Engine;

/// <summary>Shapes of one metre, except the plane of ten and the capsule and cylinder of two metres' height.</summary>
public enum PrimitiveKind
{
    Cube = 0,
    Sphere = 1,
    Capsule = 2,
    Cylinder = 3,

    /// <summary>Level, facing up.</summary>
    Plane = 4,

    /// <summary>Upright, facing back.</summary>
    Quad = 5,
}
