namespace Kelmo.Engine;

public enum CanvasRenderMode
{
    /// <summary>After all cameras, one unit a pixel.</summary>
    OverScreen = 0,

    /// <summary>Filling the view of a camera, at a distance from it.</summary>
    BeforeCamera = 1,

    /// <summary>Anywhere in the world, like any object.</summary>
    InWorld = 2,
}
