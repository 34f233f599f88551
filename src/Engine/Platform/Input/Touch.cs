using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A finger on the screen, or the pressed left mouse button. Pixels from the bottom left.</summary>
public struct Touch
{
    public int FingerId;
    public Vector2 Position;
    public Vector2 RawPosition;

    /// <summary>Movement since the frame before.</summary>
    public Vector2 Delta;

    /// <summary>Seconds since the touch last changed.</summary>
    public float DeltaTime;

    /// <summary>2 and more for quick taps on one spot.</summary>
    public int TapCount;

    public TouchPhase Phase;
}
