namespace Kelmo.Engine;

/// <summary>Can be clipped by a rectangle mask above it.</summary>
public interface IClippable
{
    /// <param name="clip">In the space of the root canvas.</param>
    void Cull(Rect clip, bool valid);

    void SetClipRect(Rect clip, bool valid);

    void RecalculateClipping();
}
