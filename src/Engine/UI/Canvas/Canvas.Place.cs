/*
 * Fits a root canvas to the screen or to its camera's view, while a canvas in the world keeps its
 * place. Place works out size, position and scale, and PlaceAt writes only what differs. Nested or
 * stopped canvases are skipped, so OnActivated and the ParentCanvas setter call Place again when a
 * canvas starts or becomes a root.
 */
using System.Numerics;

namespace Kelmo.Engine;

// A root canvas that follows the screen sets its own rectangle.
public sealed partial class Canvas
{
    internal CanvasScaler? Scaler { get; set; }

    static Vector2 ScreenSize
    {
        get
        {
            var (width, height) = Runtime.Current.Rendering.ScreenSize;
            return new Vector2(width, height);
        }
    }

    /// <summary>None unless the canvas stands before a camera.</summary>
    Camera? PixelCamera => renderMode == CanvasRenderMode.BeforeCamera ? camera.OrNull() : null;

    internal void Place()
    {
        if (!IsRoot || !IsRunning)
            return;
        // Runs before the size is set, so that a scaleFactor changed here already counts below.
        Scaler?.Apply(ScreenSize);
        if (renderMode == CanvasRenderMode.InWorld)
            return;
        var pixels = PixelRect;
        var rect = Rect;
        rect.SetRootSize(pixels.Size / scaleFactor);
        if (PixelCamera is { } through)
        {
            // The height the camera sees at the plane: at distance 100 with a field of view of 90
            // degrees, 200 units.
            var height = through.Orthographic
                ? through.OrthographicSize * 2
                : 2 * planeDistance * MathF.Tan(through.FieldOfView * Maths.DegreesToRadians / 2);
            var scale = rect.Size.Y > 0 ? height / rect.Size.Y : 1;
            // Steps from the centre of the view to the pivot; a pivot of 0.5 needs no step
            // sideways.
            var fromCentre = new Vector3((rect.Pivot - new Vector2(0.5f)) * rect.Size * scale, planeDistance);
            PlaceAt(
                through.Transform.Position + Vector3.Transform(fromCentre, through.Transform.Rotation),
                through.Transform.Rotation, scale);
        }
        else
        {
            PlaceAt(new Vector3(pixels.Position + rect.Pivot * pixels.Size, 0), Quaternion.Identity, scaleFactor);
        }
    }

    void PlaceAt(Vector3 position, Quaternion rotation, float scale)
    {
        var rect = Rect;

        // Reading back a place that went through the parents' matrices gives nearly, not exactly, the same.
        if (Vector3.Distance(rect.Position, position) > 1e-6f * Math.Max(position.Length(), 1))
            rect.Position = position;
        // The scale is written evenly to all axes, so comparing X is enough to spot a new one.
        if (rect.LocalScale.X != scale)
            rect.LocalScale = new Vector3(scale);
        if (rect.Node.Parent == null ? rect.LocalRotation != rotation : rect.Rotation != rotation)
            rect.Rotation = rotation;
    }
}
