namespace Kelmo.Engine;

/// <summary>What the program around the engine tells it.</summary>
public static class ApplicationHost
{
    public static Folders Folders
    {
        get => Runtime.Current.Program.Folders;
        set => Runtime.Current.Program.Folders = value;
    }

    /// <summary>Settable, as the desktop has no carrier network to tell apart.</summary>
    public static Reachability Reachability
    {
        get => Runtime.Current.Program.Reachability;
        set => Runtime.Current.Program.Reachability = value;
    }
}
