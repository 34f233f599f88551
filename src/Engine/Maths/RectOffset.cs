namespace Kelmo.Engine;

/// <summary>Distances from the four edges of a rectangle. An object, so that several layouts can share one.</summary>
public sealed class RectOffset
{
    public int Left;
    public int Right;
    public int Top;
    public int Bottom;

    public RectOffset()
    {
    }

    public RectOffset(int left, int right, int top, int bottom) =>
        (Left, Right, Top, Bottom) = (left, right, top, bottom);

    public int Horizontal => Left + Right;

    public int Vertical => Top + Bottom;

    public override string ToString() => $"({Left}, {Right}, {Top}, {Bottom})";
}
