namespace Kelmo.Engine;

/// <summary>Members for the host program; scripts do not see them.</summary>
public static class CameraHost
{
    extension(Camera)
    {
        /// <summary>False while cameras do all but that, since nobody sees the screen.</summary>
        public static bool FillsPixels => Runtime.Current.Rendering.Device.FillsPixels;
    }
}
