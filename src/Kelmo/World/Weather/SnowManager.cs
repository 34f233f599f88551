namespace Kelmo;

/// <summary>Snow over the scene.</summary>
public class SnowManager
{
    /// <summary>Ends the snow at once.</summary>
    internal static void Release()
    {
    }
}
