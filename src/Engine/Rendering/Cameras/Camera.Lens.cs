using System.Numerics;

namespace Kelmo.Engine;

/// <content>A camera's glass and film, kept for whoever asks: the field of view decides what is seen.</content>
public sealed partial class Camera
{
    public bool PhysicalProperties { get; set; }

    /// <summary>Millimetres.</summary>
    public Vector2 SensorSize { get; set; } = new(36, 24);

    /// <summary>Parts of the sensor's size.</summary>
    public Vector2 LensShift { get; set; }

    /// <summary>Millimetres.</summary>
    public float FocalLength { get; set; } = 50;

    public int GateFit { get; set; }

    public bool JitterTransparent { get; set; }
}
