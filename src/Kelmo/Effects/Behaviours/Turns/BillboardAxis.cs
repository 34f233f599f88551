namespace Kelmo;

/// <summary>A side of an object.</summary>
public enum BillboardAxis
{
    AXIS_FORWARD = 0,
    AXIS_BACK = 1,
    AXIS_RIGHT = 2,
    AXIS_LEFT = 3,
    AXIS_UP = 4,
    AXIS_DOWN = 5,
}
