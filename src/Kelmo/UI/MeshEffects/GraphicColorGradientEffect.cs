using Kelmo.Engine;

namespace UILib;

/// <summary>Colours a graphic from one side to the other.</summary>
public class GraphicColorGradientEffect : UiMeshEffect
{
    /// <summary>In content "type" names the class.</summary>
    [Stored("direction")]
    public GradientDirection type = GradientDirection.Vertical;

    /// <summary>Moves the colours to the right, or up, in units.</summary>
    public float gradientAdjust;

    /// <summary>At the left, or at the top.</summary>
    public Colour startColor = new(1, 0, 0);

    public Colour endColor = new(0, 0, 1);

    public enum GradientDirection
    {
        Horizontal = 0,
        Vertical = 1,
    }

    public override void ModifyMesh(VertexStream stream)
    {
        if (stream.VertexCount == 0 || !IsActive() || !Enum.IsDefined(type))
            return;
        var axis = (int)type;
        var (first, last) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (ref readonly var vertex in stream.Vertices)
            (first, last) = (Math.Min(first, vertex.Position[axis]), Math.Max(last, vertex.Position[axis]));

        var length = last - first;
        foreach (ref var vertex in stream.Vertices)
        {
            var passed = length > 0 ? vertex.Position[axis] - first : 0;
            var distance = (type == GradientDirection.Horizontal ? passed : length - passed) + gradientAdjust;
            vertex.Colour = Colour.Lerp(startColor, endColor, length > 0 ? Math.Clamp(distance / length, 0, 1) : 0);
        }
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
