namespace Kelmo;

/// <summary>Rain over the scene.</summary>
public class RainManager
{
    /// <summary>Ends the rain at once.</summary>
    internal static void Release()
    {
    }
}
