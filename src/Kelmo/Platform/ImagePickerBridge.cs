namespace Kelmo;

/// <summary>Pictures that the player picks with the host's help.</summary>
public class ImagePickerBridge : Singleton<ImagePickerBridge>
{
    /// <summary>An empty path means that none was picked.</summary>
    internal static void OnPickFinish(string? path)
    {
    }
}
