namespace Kelmo;

/// <summary>A graph of the frame rate over the picture of the main camera.</summary>
public class StaticPanel
{
    internal static void Show()
    {
    }

    internal static void Hide()
    {
    }
}
