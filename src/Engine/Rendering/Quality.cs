namespace Kelmo.Engine;

/// <summary>What the player chose for looks. Some of it is only kept for whoever asks.</summary>
public static class Quality
{
    public const int LevelCount = 4;

    static int level = LevelCount - 1;

    /// <summary>0 to 3, the best last.</summary>
    public static int Level
    {
        get => level;
        set => level = Math.Clamp(value, 0, LevelCount - 1);
    }

    /// <summary>Lights that are worked out for each pixel. Only kept: all that shine there are.</summary>
    public static int PixelLightCount { get; set; } = 1;

    /// <summary>Samples a pixel of the screen, from the next frame on: with several, edges are smooth.</summary>
    public static int AntiAliasing
    {
        get => Runtime.Current.Rendering.AntiAliasing;
        set => Runtime.Current.Rendering.AntiAliasing = value;
    }

    public static int AnisotropicMode { get; set; } = 1;
}
