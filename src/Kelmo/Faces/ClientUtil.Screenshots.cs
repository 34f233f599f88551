using Kelmo.Engine;

namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>Shows in a panel what the camera, or the main camera, sees.</summary>
    public static void CaptureScreen(RawImage? image, Camera? camera = null) =>
        CaptureScreen(image, camera, Screen.Width, Screen.Height);

    /// <summary>Sides in pixels.</summary>
    public static void CaptureScreen(RawImage? image, Camera? camera, int width, int height) =>
        ScreenshotHelper.Current.Capture(image, camera, width, height);

    /// <summary>Keeps what was captured last.</summary>
    /// <returns>The name of the file, which begins with the picture's width and height.</returns>
    public static string SaveScreenshot() => ScreenshotHelper.Current.Save();

    public static void DeleteScreenshot(string? fileName) => ScreenshotHelper.Delete(fileName);
}
