using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Hands each vertex's position to the shader as second texture coordinates.</summary>
public class PositionAsUv1 : UiMeshEffect
{
    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsActive())
            return;
        foreach (ref var vertex in stream.Vertices)
            vertex.Uv1 = new Vector4(vertex.Position.X, vertex.Position.Y, 0, 0);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
