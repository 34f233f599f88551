using Kelmo.Engine;

namespace UILib;

/// <summary>An outline that leaves out characters without a shape, such as spaces.</summary>
public class Outline : Kelmo.Engine.Outline
{
    const int CornersPerQuad = 6;

    public override void ModifyMesh(VertexStream stream)
    {
        base.ModifyMesh(stream);
        stream.ChangeCorners(0, static (corners, _) => RemoveEmptyQuads(corners));
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    /// <summary>A quad is two triangles; an empty one begins with two corners in one place.</summary>
    internal static void RemoveEmptyQuads(List<UiVertex> corners)
    {
        var kept = 0;
        for (var quad = 0; quad + CornersPerQuad <= corners.Count; quad += CornersPerQuad)
        {
            var (first, second) = (corners[quad].Position, corners[quad + 1].Position);
            if (first.X == second.X && first.Y == second.Y)
                continue;
            for (var i = 0; i < CornersPerQuad; i++)
                corners[kept++] = corners[quad + i];
        }

        corners.RemoveRange(kept, corners.Count - kept);
    }
}
