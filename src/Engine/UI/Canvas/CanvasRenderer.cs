using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What a canvas draws for one graphic: its mesh, material and texture, a tint and a clip rectangle.</summary>
public sealed class CanvasRenderer : Component
{
    UiVertex[] vertices = [];
    int[] indices = [];
    int vertexCount;
    int indexCount;
    Colour colour = Colour.White;
    Rect clipArea;
    bool isCulled;

    /// <summary>Multiplies the colours of the mesh, which stays as it is.</summary>
    public Colour Colour
    {
        get => colour;
        set
        {
            if (colour == value)
                return;
            colour = value;
            MarkJoin();
        }
    }

    /// <summary>Not drawn, for the time being.</summary>
    public bool IsCulled
    {
        get => isCulled;
        set
        {
            if (isCulled == value)
                return;
            isCulled = value;
            MarkJoin();
        }
    }

    public bool IsClipping { get; private set; }

    /// <summary>In the space of the root canvas.</summary>
    public Rect ClipArea => clipArea;

    /// <summary>Place in the drawing order of the canvas, -1 when not drawn.</summary>
    public int Depth { get; internal set; } = -1;

    internal ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, vertexCount);

    internal ReadOnlySpan<int> Indices => indices.AsSpan(0, indexCount);

    internal Material? Material { get; private set; }

    internal Texture? Texture { get; private set; }

    /// <summary>Only what lies inside the rectangle is drawn, until the next call.</summary>
    public void Clip(Rect area)
    {
        if (IsClipping && clipArea == area)
            return;
        (IsClipping, clipArea) = (true, area);
        MarkJoin();
    }

    public void StopClipping()
    {
        if (!IsClipping)
            return;
        IsClipping = false;
        MarkJoin();
    }

    internal void SetMesh(VertexStream stream)
    {
        (vertexCount, indexCount) = (stream.VertexCount, stream.IndexCount);
        if (vertices.Length < vertexCount)
            vertices = new UiVertex[Math.Max(vertexCount, 2 * vertices.Length)];
        if (indices.Length < indexCount)
            indices = new int[Math.Max(indexCount, 2 * indices.Length)];
        stream.Vertices.CopyTo(vertices);
        stream.Indices.CopyTo(indices);
        MarkJoin();
    }

    internal void SetMaterial(Material? material, Texture? texture)
    {
        if (ReferenceEquals(Material, material) && ReferenceEquals(Texture, texture))
            return;
        (Material, Texture) = (material, texture);
        MarkJoin();
    }

    void MarkJoin() => Owner?.Node.Rect?.Canvas?.MarkJoin();
}
