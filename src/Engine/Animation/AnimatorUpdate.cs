namespace Kelmo.Engine;

/// <summary>Whose time moves an animator.</summary>
public enum AnimatorUpdate
{
    Frame = 0,

    /// <summary>The steps of physics.</summary>
    FixedStep = 1,

    /// <summary>Goes on while the game stands still.</summary>
    Unscaled = 2,
}
