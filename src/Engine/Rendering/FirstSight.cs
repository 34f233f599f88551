namespace Kelmo.Engine;

/// <summary>
/// What is drawn for the first time makes the driver compile, and takes its pictures and meshes to graphics memory: that is
/// felt. While a loading screen shows, everything loaded can be drawn once where nobody sees it, a little each frame.
/// </summary>
public static class FirstSight
{
    /// <summary>Goes on for about so long, at least by one draw. True when nothing is left.</summary>
    public static bool Prepare(double milliseconds) =>
        GraphicsDevice.Current == null || Runtime.Current.Rendering.DrawUnseen(milliseconds);
}
