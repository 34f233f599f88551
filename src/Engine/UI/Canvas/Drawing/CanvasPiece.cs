using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>One graphic in the mesh of a canvas.</summary>
/// <param name="ToRoot">From the graphic's space into that of the root canvas.</param>
/// <param name="Alpha">Of the groups that it is in.</param>
/// <param name="Channels">That its canvas lets through.</param>
internal record struct CanvasPiece(CanvasRenderer Renderer, Matrix ToRoot, float Alpha, CanvasChannels Channels)
{
    public int FirstVertex;
    public int FirstIndex;
}
