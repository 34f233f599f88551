namespace Kelmo.Engine;

/// <summary>Neighbours of a canvas that are drawn at once.</summary>
/// <param name="Layer">Of the object whose canvas they lie on.</param>
internal readonly record struct CanvasBatch(
    Material? Material, Texture? Texture, StencilState? Stencil, Rect? Clip, int Layer, int FirstIndex, int IndexCount)
{
    public bool Takes(in CanvasBatch next) =>
        ReferenceEquals(Material?.Data, next.Material?.Data) && ReferenceEquals(Texture, next.Texture)
        && Stencil == next.Stencil && Clip == next.Clip && Layer == next.Layer
        && FirstIndex + IndexCount == next.FirstIndex;
}
