/*
 * Collects the graphics of a canvas into one vertex stream and splits it into batches, each drawn
 * with one look. A rebuild runs in a fixed order: Clear, one Add per graphic, then Finish, which
 * writes the pieces in the order that the sorted levels give and joins neighbours of equal look.
 * Between rebuilds, Refresh writes a single graphic again into the room it already has, and Emit
 * hands the batches to a camera's draw. The levels are borrowed from the runtime and emptied by
 * Clear, so no other mesh may be cleared between this one's Clear and its Finish.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>All graphics of a canvas in one mesh, in the space of the root canvas, and how they are drawn.</summary>
internal sealed class CanvasMesh : IDisposable
{
    const int Queue = 3000;

    /// <summary>The reach of what leaves the plane of its canvas: where it is seen depends on the camera.</summary>
    public static readonly Rect Everywhere = new(-1e9f, -1e9f, 2e9f, 2e9f);

    /// <summary>Beyond that the bounds of a canvas could no longer be computed with.</summary>
    const float Farthest = 1e18f;

    readonly VertexStream stream = new();
    readonly CanvasBuffers buffers;
    readonly List<CanvasPiece> pieces = [];
    readonly List<CanvasLook> looks = [];
    readonly Dictionary<CanvasLook, int> lookNumbers = [];
    readonly List<CanvasBatch> batches = [];
    /// <summary>
    /// One block per batch, kept over rebuilds, so there may be more of them than batches.
    /// </summary>
    readonly List<PropertyBlock> textures = [];
    CanvasLevels levels = null!;
    Vector2 min;
    Vector2 max;

    public CanvasMesh() => buffers = new CanvasBuffers(stream);

    public IReadOnlyList<CanvasBatch> Batches => batches;

    public IReadOnlyList<CanvasPiece> Pieces => pieces;

    /// <summary>Of all canvases that it holds.</summary>
    public int LayerBits { get; private set; }

    /// <summary>Around everything that is drawn.</summary>
    public Bounds Bounds { get; private set; }

    public VertexStream Stream => stream;

    /// <summary>Starts anew. Graphics are added in the order of the tree, then comes <see cref="Finish"/>.</summary>
    public void Clear()
    {
        levels = Runtime.Current.Canvases.Levels;
        levels.Clear();
        stream.Clear();
        buffers.MarkNew();
        pieces.Clear();
        looks.Clear();
        lookNumbers.Clear();
        batches.Clear();
        Bounds = default;
        LayerBits = 0;
        (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
    }

    /// <summary>What is nowhere, since a script has divided by zero, is left out: the others have to be found.</summary>
    public void Add(in CanvasPiece piece, in CanvasLook look)
    {
        // A piece whose matrix keeps it at depth 0 gets its true rectangle. A tilted or lifted one
        // counts as being everywhere, so its overlaps are not judged from a flat outline.
        var area = AreaOf(piece);
        if (!IsPlace(area))
        {
            // Refresh then returns false for this graphic, since -1 as an unsigned number lies
            // beyond any count.
            piece.Renderer.Piece = -1;
            return;
        }

        if (piece.Renderer.IsClipping)
            area = Clipped(area, piece.Renderer.ClipArea);
        (min, max) = (Vector2.Min(min, area.MinCorner), Vector2.Max(max, area.MaxCorner));
        // Exactly one entry goes in per kept piece, in step with the list of pieces, because
        // Finish uses the entry's item as the index of the piece.
        levels.Add(area, NumberOf(look));
        piece.Renderer.Piece = pieces.Count;
        pieces.Add(piece);
    }

    public void Finish()
    {
        var last = -1;
        foreach (ref readonly var entry in levels.Sorted)
        {
            // A piece is a struct, so its places are set by reference; on a copy they would be
            // lost, and Refresh needs them later. The list must not grow while the reference is
            // held.
            ref var piece = ref CollectionsMarshal.AsSpan(pieces)[entry.Item];
            var room = piece.Renderer.IndexRoom;
            // Read before the room is added, since this is where the piece's own indices begin.
            piece.FirstIndex = stream.IndexCount;
            piece.FirstVertex = stream.AddRoom(piece.Renderer.VertexRoom, room);
            Write(piece);
            var look = (int)(uint)entry.Key;
            // The low 32 bits of the key are the number of the look. Looks 0, 0, 1, 0 with 6
            // indices each give three batches of 12, 6 and 6: the last piece cannot join the first
            // batch without being drawn too early. Starting from -1 makes the first piece open a
            // batch.
            if (look != last)
                batches.Add(new CanvasBatch(looks[look], piece.FirstIndex, 0));
            CollectionsMarshal.AsSpan(batches)[^1].IndexCount += room;
            last = look;
        }

        // Without pieces the corners are still infinite, so the bounds stay at their default.
        if (pieces.Count > 0)
            Bounds = Bounds.MinMax(new Vector3(min, 0), new Vector3(max, 0));
        while (textures.Count < batches.Count)
            textures.Add(new PropertyBlock());
        for (var i = 0; i < batches.Count; i++)
        {
            textures[i].SetTexture(PropertyIds.MainTexture, batches[i].Look.Texture);
            // One bit per layer: layer 5 sets 32. Emit tests the same bit against the culling
            // mask.
            LayerBits |= 1 << batches[i].Look.Layer;
        }
    }

    /// <summary>Takes over mesh and colour of one graphic. False when its place in here is not known.</summary>
    public bool Refresh(CanvasRenderer renderer)
    {
        // The number may stem from an earlier build or from another mesh, so the piece found there
        // must also belong to this renderer.
        if ((uint)renderer.Piece >= (uint)pieces.Count || !ReferenceEquals(pieces[renderer.Piece].Renderer, renderer))
            return false;
        ref readonly var piece = ref CollectionsMarshal.AsSpan(pieces)[renderer.Piece];
        // Order, batches and bounds stay as Finish left them. The new mesh therefore has to fit
        // the room that was reserved then.
        Write(piece);
        buffers.MarkChanged(piece.FirstVertex, renderer.VertexRoom, piece.FirstIndex, renderer.IndexRoom);
        return true;
    }

    /// <param name="place">The root canvas in the world, as the draw knows it.</param>
    public void Emit(CameraDraw draw, int place, uint sorting, float distance)
    {
        for (var i = 0; i < batches.Count; i++)
        {
            var (look, firstIndex, indexCount) = batches[i];
            // Without a camera the culling mask is not asked and each batch is drawn.
            if (draw.Camera != null && (draw.CullingMask & 1 << look.Layer) == 0)
                continue;
            var item = new DrawItem
            {
                Geometry = buffers.Part(draw.Device, firstIndex, indexCount),
                Material = look.Material.OrNull() ?? Canvas.DefaultMaterial(),
                Block = textures[i],
                Object = place,
                Queue = Queue,
                Stencil = look.Stencil,
                Clip = look.Clip is { } clip
                    ? draw.AddClip(new Vector4(clip.X, clip.Y, clip.MaxX, clip.MaxY))
                    : (short)0,
            };
            draw.Add(ref item, sorting, distance);
        }
    }

    public void Dispose()
    {
        Clear();
        buffers.Dispose();
    }

    /// <summary>Where it can be seen, on the plane of the root canvas.</summary>
    static Rect AreaOf(in CanvasPiece piece) =>
        piece.ToRoot is { M13: 0, M23: 0, M43: 0 }
            ? UiRectUtility.Around(piece.Renderer.Reach, piece.ToRoot)
            : Everywhere;

    /// <summary>
    /// A sum with NaN or infinity in it fails the comparison, so this one test covers both. The
    /// area called Everywhere sums to 6e9 and passes.
    /// </summary>
    static bool IsPlace(in Rect area) =>
        Math.Abs(area.X) + Math.Abs(area.Y) + Math.Abs(area.Width) + Math.Abs(area.Height) < Farthest;

    static Rect Clipped(in Rect area, in Rect clip) => Rect.MinMax(
        Math.Max(area.X, clip.X), Math.Max(area.Y, clip.Y),
        Math.Min(area.MaxX, clip.MaxX), Math.Min(area.MaxY, clip.MaxY));

    /// <summary>
    /// Numbers follow first appearance: looks A, B, A get 0, 1, 0. The newest look is compared
    /// first, which saves the dictionary lookup for runs of equal graphics.
    /// </summary>
    int NumberOf(in CanvasLook look)
    {
        if (looks.Count > 0 && looks[^1] == look)
            return looks.Count - 1;
        if (!lookNumbers.TryGetValue(look, out var number))
        {
            lookNumbers[look] = number = looks.Count;
            looks.Add(look);
        }

        return number;
    }

    void Write(in CanvasPiece piece)
    {
        var renderer = piece.Renderer;
        var from = renderer.Mesh;
        var vertices = from.Vertices;
        var to = stream.Vertices.Slice(piece.FirstVertex, vertices.Length);
        var toRoot = piece.ToRoot;
        // With neither turn nor scale, adding the translation gives the same positions as the full
        // transform at less cost.
        var isMove = toRoot is { M11: 1, M22: 1, M33: 1, M12: 0, M13: 0, M21: 0, M23: 0, M31: 0, M32: 0 };
        var by = toRoot.Translation;
        for (var i = 0; i < to.Length; i++)
        {
            ref readonly var vertex = ref vertices[i];
            to[i] = vertex;
            to[i].Position = isMove ? vertex.Position + by : Vector3.Transform(vertex.Position, toRoot);
        }

        // The alpha of the groups multiplies that of the renderer: 0.5 and 0.5 give 0.25. A white
        // tint would change nothing and is skipped.
        var tint = renderer.Colour with { A = renderer.Colour.A * piece.Alpha };
        if (tint != Colour.White)
            foreach (ref var vertex in to)
                vertex.Colour = (Colour)vertex.Colour * tint;
        WriteExtraUvs(piece);

        // What is left of the room becomes triangles without an area.
        var indices = from.Indices;
        var room = stream.Indices.Slice(piece.FirstIndex, renderer.IndexRoom);
        room[indices.Length..].Fill(piece.FirstVertex);
        // A graphic's indices count from its own first vertex: 0, 1, 2 become 8, 9, 10 when the
        // piece starts at vertex 8.
        for (var i = 0; i < indices.Length; i++)
            room[i] = indices[i] + piece.FirstVertex;
    }

    void WriteExtraUvs(in CanvasPiece piece)
    {
        var from = piece.Renderer.Mesh;
        var channels = piece.Channels & (CanvasChannels.Uv1 | CanvasChannels.Uv2 | CanvasChannels.Uv3);
        // As long as the stream has no extra UVs, a piece that brings none leaves it so. Once it
        // has them, each piece must clear its range, or a refresh would keep old values.
        if (!stream.HasExtraUvs && (channels == 0 || !from.HasExtraUvs))
            return;
        var to = stream.ExtraUvs.Slice(piece.FirstVertex, from.VertexCount);
        to.Clear();
        if (!from.HasExtraUvs)
            return;
        for (var i = 0; i < to.Length; i++)
        {
            ref readonly var uvs = ref from.ExtraUvs[i];
            // A channel that the canvas does not let through is written as zero, even if the mesh
            // has it.
            to[i] = new ExtraUvs(
                (channels & CanvasChannels.Uv1) != 0 ? uvs.Uv1 : default,
                (channels & CanvasChannels.Uv2) != 0 ? uvs.Uv2 : default,
                (channels & CanvasChannels.Uv3) != 0 ? uvs.Uv3 : default);
        }
    }
}
