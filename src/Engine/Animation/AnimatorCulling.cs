namespace Kelmo.Engine;

/// <summary>
/// What an animator saves while no camera sees the object. Without a graphics device everything counts as seen.
/// </summary>
public enum AnimatorCulling
{
    Nothing = 0,

    /// <summary>Time and events go on, bones stand still.</summary>
    Bones = 1,
    Everything = 2,
}
