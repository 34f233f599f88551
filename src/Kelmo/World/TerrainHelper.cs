namespace Kelmo;

/// <summary>Switches between scenes.</summary>
public class TerrainHelper
{
    /// <summary>From the start of a switch until the scripts end it.</summary>
    public static bool IsChangingScene { get; internal set; }

    /// <summary>During a switch and a while longer: frames are uneven then.</summary>
    internal static bool IsSettling => IsChangingScene;
}
