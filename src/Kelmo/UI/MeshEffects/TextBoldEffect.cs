using Kelmo.Engine;

namespace UILib;

/// <summary>Makes a text heavier by drawing it over itself: soft edges become firm.</summary>
public class TextBoldEffect : UiMeshEffect
{
    /// <summary>Of what lies below the text.</summary>
    public float Alpha = 1;

    /// <summary>Each step doubles the mesh.</summary>
    public int Strength = 1;

    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsActive())
            return;
        Colour32 colour = SceneObject.FindComponent<Text>().OrNull()?.Colour ?? Colour.Black;
        for (var step = 0; step < Strength && stream.VertexCount > 0 && MayGrow(stream, 2); step++)
            AddBelow(stream, colour);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    void AddBelow(VertexStream stream, Colour32 colour)
    {
        var (vertexCount, indexCount) = (stream.VertexCount, stream.IndexCount);
        for (var i = 0; i < vertexCount; i++)
            stream.Add(stream[i]);
        stream.AddTrianglesAgain(indexCount, vertexCount);
        foreach (ref var vertex in stream.Vertices[..vertexCount])
        {
            var alpha = (byte)Math.Clamp(Alpha * (colour.A * vertex.Colour.A / 255), 0, 255);
            vertex.Colour = colour with { A = alpha };
        }
    }
}
