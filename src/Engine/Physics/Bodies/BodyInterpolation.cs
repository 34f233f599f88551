namespace Kelmo.Engine;

/// <summary>What a frame shows of a body that moves in fixed steps.</summary>
public enum BodyInterpolation
{
    /// <summary>The last step.</summary>
    None = 0,

    /// <summary>The way from the step before to the last one.</summary>
    Interpolate = 1,

    /// <summary>The last step, carried on with its velocity.</summary>
    Extrapolate = 2,
}
