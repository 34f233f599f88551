namespace Kelmo;

public enum MotionBlurMode
{
    /// <summary>The whole picture smears.</summary>
    FullScreen = 0,

    /// <summary>Only the player's own model leaves a trail.</summary>
    ObjectGhost = 1,
}
