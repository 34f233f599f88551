namespace Kelmo;

/// <summary>Whether the scene is being changed: loading is hasty then, and frames are uneven for a while.</summary>
public static class SceneSwitch
{
    static readonly ClientValue<bool> isRunning = new(false);
    static readonly ClientValue<bool> isSettling = new(false);

    /// <summary>From the start of a switch until the scripts end it.</summary>
    public static bool IsRunning
    {
        get => isRunning.Value;
        set => isRunning.Value = value;
    }

    /// <summary>During a switch and a while longer.</summary>
    public static bool IsSettling
    {
        get => isSettling.Value;
        set => isSettling.Value = value;
    }
}
