/*
 * Adds shifted, recoloured copies of a graphic's triangles to its vertex stream and orders the
 * indices so that the graphic is drawn over them. ModifyMesh asks AddCopies for one copy, and
 * derived effects may ask for more. The setters mark the graphic only when a value really changes.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A copy of the graphic behind it, in one colour.</summary>
public class Shadow : UiMeshEffect
{
    const float FarthestDistance = 600;

    [Stored("EffectColour")]
    Colour effectColour = new(0, 0, 0, 0.5f);

    [Stored("EffectDistance")]
    Vector2 effectDistance = new(1, -1);

    [Stored("UseGraphicAlpha")]
    bool useGraphicAlpha = true;

    public override void ModifyMesh(VertexStream stream)
    {
        if (IsActive())
            AddCopies(stream, [effectDistance]);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    public Colour EffectColour
    {
        get => effectColour;
        set
        {
            if (effectColour == value)
                return;
            effectColour = value;
            MarkGraphic();
        }
    }

    public Vector2 EffectDistance
    {
        get => effectDistance;
        set
        {
            // Each axis is limited by itself: (1000, -5) becomes (600, -5). The limited value is
            // compared, so a repeated excess marks nothing.
            var limited = Vector2.Clamp(value, new Vector2(-FarthestDistance), new Vector2(FarthestDistance));
            if (Vector2.DistanceSquared(limited, effectDistance) < 1e-10f)
                return;
            effectDistance = limited;
            MarkGraphic();
        }
    }

    /// <summary>The copy fades with the graphic.</summary>
    public bool UseGraphicAlpha
    {
        get => useGraphicAlpha;
        set
        {
            if (useGraphicAlpha == value)
                return;
            useGraphicAlpha = value;
            MarkGraphic();
        }
    }

    /// <summary>Puts a copy of every triangle at each distance, behind what was there.</summary>
    private protected void AddCopies(VertexStream stream, ReadOnlySpan<Vector2> distances)
    {
        // The factor counts the original too. If the stream may not grow that far, it gets no
        // copies at all.
        if (!MayGrow(stream, distances.Length + 1))
            return;
        // Both counts are taken before anything is added, because the stream grows in the loops
        // below.
        var vertexCount = stream.VertexCount;
        var indexCount = stream.IndexCount;
        for (var copy = 0; copy < distances.Length; copy++)
            for (var i = 0; i < vertexCount; i++)
                stream.Add(Shifted(stream[i], distances[copy]));
        // These indices only make room; their values are overwritten below.
        for (var copy = 0; copy < distances.Length; copy++)
            for (var i = 0; i < indexCount; i += 3)
                stream.AddTriangle(stream.Indices[i], stream.Indices[i + 1], stream.Indices[i + 2]);

        // The originals are drawn last: their triangles move behind those of the copies.
        var indices = stream.Indices;
        indices[..indexCount].CopyTo(indices[^indexCount..]);
        // Copy 0 has its vertices right after the originals. With 4 vertices, 6 indices and one
        // distance, the last 6 indices are the originals and the first 6 are those plus 4.
        for (var copy = distances.Length - 1; copy >= 0; copy--)
        {
            var part = indices.Slice(copy * indexCount, indexCount);
            var original = indices[^indexCount..];
            for (var i = 0; i < indexCount; i++)
                part[i] = original[i] + vertexCount * (copy + 1);
        }
    }

    UiVertex Shifted(UiVertex vertex, Vector2 distance)
    {
        Colour32 copy = effectColour;
        // The two alphas multiply, rounded down: 128 with 100 gives 50.
        if (useGraphicAlpha)
            copy.A = (byte)(copy.A * vertex.Colour.A / 255);
        vertex.Colour = copy;
        vertex.Position += new Vector3(distance, 0);
        return vertex;
    }
}
