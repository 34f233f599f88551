namespace Kelmo.Engine;

public enum PathType
{
    Straight = 0,

    /// <summary>A smooth curve through all points.</summary>
    Spline = 1,

    /// <summary>Groups of three points: two controls, then the point to reach.</summary>
    Cubic = 2,
}
