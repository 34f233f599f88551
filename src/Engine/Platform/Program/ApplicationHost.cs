namespace Kelmo.Engine;

/// <summary>What the program around the engine tells it.</summary>
public static class ApplicationHost
{
    public static Folders Folders
    {
        get => Runtime.Current.Program.Folders;
        set => Runtime.Current.Program.Folders = value;
    }

    /// <summary>
    /// Gives the file that the path of a film leads to, or none where films may not be shown from. At first any file will do.
    /// </summary>
    public static Func<string, string?> FindFilm
    {
        get => Runtime.Current.Program.FindFilm;
        set => Runtime.Current.Program.FindFilm = value;
    }

    /// <summary>Settable, as the desktop has no carrier network to tell apart.</summary>
    public static Reachability Reachability
    {
        get => Runtime.Current.Program.Reachability;
        set => Runtime.Current.Program.Reachability = value;
    }

    /// <summary>The next frame comes at once, not with the next picture of the screen: something is to be done first.</summary>
    public static bool IsHurried
    {
        get => Runtime.Current.Program.IsHurried;
        set => Runtime.Current.Program.IsHurried = value;
    }
}
