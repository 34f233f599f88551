using System.Numerics;

namespace Kelmo.Engine;

/// <content>A camera's glass and film. The shift and the gate's fit are only kept for whoever asks.</content>
public sealed partial class Camera
{
    float fieldOfView = 60;

    /// <summary>From the lower to the upper edge. With physical properties it follows the lens, and the lens follows it.</summary>
    [Stored]
    public float FieldOfView
    {
        get
        {
            if (!PhysicalProperties)
                return fieldOfView;
            var ofLens = 2 * MathF.Atan(SensorSize.Y / 2 / FocalLength) * Maths.RadiansToDegrees;
            return ofLens is > 0 and < 180 ? ofLens : fieldOfView;
        }
        set
        {
            fieldOfView = value;
            if (PhysicalProperties)
                FocalLength = SensorSize.Y / 2 / MathF.Tan(value * Maths.DegreesToRadians / 2);
        }
    }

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
