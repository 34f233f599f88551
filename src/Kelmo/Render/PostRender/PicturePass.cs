namespace Kelmo;

/// <summary>
/// One step between what the main camera drew and what is shown. <see cref="PostRenderEffect"/> beside it runs it.
/// </summary>
public abstract class PicturePass : ScreenEffect
{
    /// <summary>
    /// The lowest comes first. Shadows 0 and 5, fog 10, glow 20, colours 30, depth of field 40, colour table 50, timed blur
    /// 60, ripple 70, wave 80.
    /// </summary>
    internal abstract int Order { get; }

    /// <summary>Whether the picture would be another one without it.</summary>
    internal virtual bool IsNeeded => true;

    /// <summary>Knows what the camera drew, and how far away it is.</summary>
    internal PostRenderEffect Stack { get; set; } = null!;
}
