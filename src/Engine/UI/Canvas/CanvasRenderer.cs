using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What a canvas draws for one graphic: its mesh, material and texture, a tint and a clip rectangle.</summary>
public sealed class CanvasRenderer : Component
{
    /// <summary>What leaves its rectangle reaches further in steps: most changes of a text then stay within.</summary>
    const float ReachStep = 16;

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
            var wasSeen = colour.A > 0;
            colour = value;
            Mark(wasSeen == value.A > 0);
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

    /// <summary>In the space of the graphic's rectangle. Whoever has filled it calls <see cref="TakeMesh"/>.</summary>
    internal VertexStream Mesh { get; } = new();

    /// <summary>Around the rectangle and the mesh.</summary>
    internal Rect Reach { get; private set; }

    /// <summary>Of the largest mesh so far: a text may change its length without moving others on the canvas.</summary>
    internal int VertexRoom { get; private set; }

    internal int IndexRoom { get; private set; }

    /// <summary>Number among the pieces of the canvas, -1 for the shape of a mask, which has two.</summary>
    internal int Piece { get; set; }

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

    internal void TakeMesh()
    {
        var reach = Mesh.VertexCount > 0 ? FindReach(((UiRect)Transform).Rect) : default;
        var fits = reach == Reach && Mesh.VertexCount <= VertexRoom && Mesh.IndexCount <= IndexRoom;
        Reach = reach;
        VertexRoom = Math.Max(VertexRoom, Mesh.VertexCount);
        IndexRoom = Math.Max(IndexRoom, Mesh.IndexCount);
        Mark(fits);
    }

    internal void SetMaterial(Material? material, Texture? texture)
    {
        if (ReferenceEquals(Material, material) && ReferenceEquals(Texture, texture))
            return;
        (Material, Texture) = (material, texture);
        MarkJoin();
    }

    void MarkJoin() => Mark(false);

    /// <param name="keepsPlace">Only what is in the graphic's part of the canvas's mesh changed.</param>
    void Mark(bool keepsPlace)
    {
        var canvas = (Owner?.Transform as UiRect)?.Canvas;
        if (keepsPlace)
            canvas?.Refresh(this);
        else
            canvas?.MarkJoin();
    }

    /// <summary>No number at all when one of the mesh is none.</summary>
    Rect FindReach(Rect rect)
    {
        Vector3 min = new(rect.MinCorner, 0), max = new(rect.MaxCorner, 0), odd = default;
        foreach (ref readonly var vertex in Mesh.Vertices)
        {
            (min, max) = (Vector3.MinNative(min, vertex.Position), Vector3.MaxNative(max, vertex.Position));
            odd += vertex.Position - vertex.Position;
        }

        if (odd != default)
            return new Rect(float.NaN, float.NaN, float.NaN, float.NaN);
        return min.Z < 0 || max.Z > 0
            ? CanvasMesh.Everywhere
            : Rect.MinMax(
                rect.X - InSteps(rect.X - min.X), rect.Y - InSteps(rect.Y - min.Y),
                rect.MaxX + InSteps(max.X - rect.MaxX), rect.MaxY + InSteps(max.Y - rect.MaxY));
    }

    static float InSteps(float distance) => MathF.Ceiling(distance / ReachStep) * ReachStep;
}
