using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The rectangle that shows a sprite.</summary>
static class SpritePlane
{
    static readonly int[] Front = [0, 1, 2, 0, 2, 3];
    static readonly int[] BothSides = [0, 1, 2, 0, 2, 3, 0, 2, 1, 0, 3, 2];

    /// <summary>One metre wide, with the whole texture.</summary>
    public static Mesh Make(SpriteMeshType type, SpriteAlignType align)
    {
        var mesh = new Mesh { Name = "Sprite" };
        var (corners, uvs) = (new Vector3[4], new Vector2[4]);
        Place(corners, new Rect(0, 0, 1, 1), Vector2.One, align);
        Fill(uvs, new Rect(0, 0, 1, 1));
        mesh.Vertices = corners;
        mesh.SetUvs(0, uvs);
        mesh.Triangles = type == SpriteMeshType.BuiltIn_Plane ? Front : BothSides;
        return mesh;
    }

    /// <param name="part">Of the whole frame, from the bottom left.</param>
    /// <param name="size">Of the whole frame, in metres.</param>
    public static void Place(Vector3[] corners, Rect part, Vector2 size, SpriteAlignType align)
    {
        var origin = align switch
        {
            SpriteAlignType.TOP => new Vector2(0.5f, 1),
            SpriteAlignType.BOTTOM => new Vector2(0.5f, 0),
            SpriteAlignType.LEFTCENTER => new Vector2(0, 0.5f),
            SpriteAlignType.RIGHTCENTER => new Vector2(1, 0.5f),
            _ => new Vector2(0.5f),
        };
        for (var i = 0; i < 4; i++)
            corners[i] = new Vector3((Corner(part, i) - origin) * size, 0);
    }

    public static void Fill(Vector2[] uvs, Rect part)
    {
        for (var i = 0; i < 4; i++)
            uvs[i] = Corner(part, i);
    }

    /// <summary>Clockwise from the bottom left.</summary>
    static Vector2 Corner(Rect part, int index) =>
        new(index < 2 ? part.X : part.X + part.Width, index is 0 or 3 ? part.Y : part.Y + part.Height);
}
