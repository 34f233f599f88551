using System.Numerics;

namespace Kelmo.Engine;

// A root canvas that follows the screen sets its own rectangle.
public sealed partial class Canvas
{
    /// <summary>Of the screen or of the camera's part of it.</summary>
    public Rect PixelRect => new(Vector2.Zero, Runtime.Current.Canvases.ScreenSize);

    internal void Place()
    {
        if (!IsRoot || !IsRunning || renderMode == CanvasRenderMode.InWorld)
            return;
        var pixels = PixelRect;
        var rect = Rect;
        rect.AnchorMin = rect.AnchorMax = Vector2.Zero;
        rect.SizeDelta = pixels.Size / scaleFactor;
        rect.LocalScale = new Vector3(scaleFactor);
        rect.LocalRotation = Quaternion.Identity;
        rect.Position = new Vector3(pixels.Position + rect.Pivot * pixels.Size, 0);
    }
}
