namespace Kelmo;

/// <summary>Switches between scenes.</summary>
public class TerrainHelper : Singleton<TerrainHelper>
{
    /// <summary>From the start of a switch until the scripts end it.</summary>
    public static bool IsChangingScene { get; internal set; }

    /// <summary>During a switch and a while longer: frames are uneven then.</summary>
    internal static bool IsSettling => IsChangingScene;

    internal static bool checkUIResource { get; set; }

    /// <summary>Once a frame: takes a running switch one stage further.</summary>
    internal void UpdateStages()
    {
    }
}
