/*
 * Collects the rectangles of sprites and turns them into one mesh of textured quads. The caller
 * clears the row, adds sprites from left to right, then builds with the texture in which those
 * rectangles lie. Size grows with each sprite, and Build centres on it, so all sprites must be
 * added first. Build refills and returns the same mesh each time, and disposing the row destroys
 * it.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Sprites side by side as a mesh of one unit a pixel, all centred on the highest one. A row as long as the one before
/// is built without garbage.
/// </summary>
sealed class SpriteRow : IDisposable
{
    readonly Mesh mesh = new() { Name = "Mesh Text" };
    readonly List<Rect> places = [];
    readonly Vector3List vertices = new();
    readonly Vector2List uvs = new();

    public Vector2 Size { get; private set; }

    public void Clear()
    {
        places.Clear();
        Size = Vector2.Zero;
    }

    public void Add(Sprite sprite)
    {
        places.Add(sprite.Rect);
        Size = new Vector2(Size.X + sprite.Rect.Width, Math.Max(Size.Y, sprite.Rect.Height));
    }

    public Mesh Build(Texture texture)
    {
        vertices.Clear();
        uvs.Clear();
        var pixel = Vector2.One / new Vector2(texture.Width, texture.Height);
        var left = 0f;
        foreach (var place in places)
        {
            // Size.Y is the greatest height, so this is not negative: beside a sprite 40 high, one
            // of 20 starts at 10.
            var bottom = (Size.Y - place.Height) / 2;
            AddCorners(vertices, new Rect(left, bottom, place.Width, place.Height), Vector2.One);
            AddCorners(uvs, place, pixel);
            left += place.Width;
        }

        // Indices depend only on the number of sprites, at four vertices each. Clearing first
        // keeps old indices from pointing past a shorter vertex array.
        if (mesh.VertexCount != vertices.count)
        {
            mesh.Clear();
            mesh.Vertices = vertices.TrimToArray() ?? [];
            mesh.Triangles = Triangles(places.Count);
        }

        mesh.Vertices = vertices.TrimToArray() ?? [];
        mesh.SetUvs(0, uvs.TrimToArray() ?? []);
        mesh.RecalculateBounds();
        return mesh;
    }

    public void Dispose() => EngineObject.DestroyNow(mesh, true);

    /// <summary>Upper left, lower left, upper right, lower right.</summary>
    static void AddCorners<T>(FastList<T> to, Rect rect, Vector2 scale)
    {
        to.AddXy(rect.X * scale.X, rect.MaxY * scale.Y);
        to.AddXy(rect.X * scale.X, rect.Y * scale.Y);
        to.AddXy(rect.MaxX * scale.X, rect.MaxY * scale.Y);
        to.AddXy(rect.MaxX * scale.X, rect.Y * scale.Y);
    }

    static int[] Triangles(int quads)
    {
        var triangles = new int[quads * 6];
        // Quad 1 starts at vertex 4 and gets 4, 7, 5 and 4, 6, 7.
        for (var i = 0; i < quads; i++)
            for (var corner = 0; corner < 6; corner++)
                triangles[i * 6 + corner] = i * 4 + Corners[corner];
        return triangles;
    }

    static ReadOnlySpan<byte> Corners => [0, 3, 1, 0, 2, 3];
}
