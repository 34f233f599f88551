/*
 * Mirrors the vertices of a graphic in place about the centre of its rect, so their number and the
 * triangles stay as they are.
 */
using Kelmo.Engine;

namespace UILib;

/// <summary>Turns a graphic round its middle: left is right, or top is bottom.</summary>
public class GraphicFlipEffect : UiMeshEffect
{
    /// <summary>In content "type" names the class.</summary>
    [Stored("direction")]
    public FlipDirection type = FlipDirection.Horizontal;

    [Flags]
    public enum FlipDirection
    {
        None = 0,
        Horizontal = 1,
        Vertical = 2,
        HorizontalAndVertical = 3,
    }

    public override void ModifyMesh(VertexStream stream)
    {
        if (type == FlipDirection.None || !IsActive() || Transform is not UiRect rect)
            return;
        var centre = rect.Rect.Centre;
        foreach (ref var vertex in stream.Vertices)
        {
            // The distance to the centre is kept: with the centre at 50, an X of 20 becomes 80.
            // With both flags a vertex moves on both axes, which is half a turn.
            if (type.HasFlag(FlipDirection.Horizontal))
                vertex.Position.X = centre.X * 2 - vertex.Position.X;
            if (type.HasFlag(FlipDirection.Vertical))
                vertex.Position.Y = centre.Y * 2 - vertex.Position.Y;
        }
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
