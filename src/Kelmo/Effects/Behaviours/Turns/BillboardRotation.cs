namespace Kelmo;

/// <summary>How a picture turns while it faces the camera.</summary>
public enum BillboardRotation
{
    NONE = 0,

    /// <summary>By an angle of its own, which stays.</summary>
    RND = 1,

    /// <summary>On and on.</summary>
    ROTATE = 2,
}
