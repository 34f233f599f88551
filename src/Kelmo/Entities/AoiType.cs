namespace Kelmo;

/// <summary>
/// Kinds of tracked objects. A kind selects radii and callbacks, nothing else: scripts use the numbers as they like.
/// </summary>
public enum AoiType
{
    MainRole = 1,
    NPC = 2,
    Door = 3,
    SceneEffect = 4,

    /// <summary>All kinds are below.</summary>
    AoiCount = 23,
}
