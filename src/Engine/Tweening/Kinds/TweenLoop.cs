namespace Kelmo.Engine;

public enum TweenLoop
{
    Restart = 0,

    /// <summary>Back and forth.</summary>
    Yoyo = 1,

    /// <summary>Each loop goes on from where the last one ended.</summary>
    Incremental = 2,
}
