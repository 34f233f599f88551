using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Hands each vertex's position to the shader as second texture coordinates.</summary>
public class PositionAsUv1 : UiMeshEffect
{
    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsActive())
            return;
        var uvs = stream.ExtraUvs;
        for (var i = 0; i < uvs.Length; i++)
            uvs[i].Uv1 = new Vector4(stream.Vertices[i].Position.X, stream.Vertices[i].Position.Y, 0, 0);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
