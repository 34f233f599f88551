namespace Kelmo.Engine;

/// <summary>How a graphic is drawn: those that look alike can share a draw.</summary>
/// <param name="Layer">Of the object whose canvas it lies on.</param>
internal readonly record struct CanvasLook(
    Material? Material, Texture? Texture, StencilState? Stencil, Rect? Clip, int Layer)
{
    /// <summary>Inside a mask a material is another one with the same data.</summary>
    public bool Equals(CanvasLook other) =>
        ReferenceEquals(Material?.Data, other.Material?.Data) && ReferenceEquals(Texture, other.Texture)
        && Stencil == other.Stencil && Clip == other.Clip && Layer == other.Layer;

    public override int GetHashCode() => (Material?.Data.Id ?? 0) * 31 + (Texture?.InstanceId() ?? 0);
}
