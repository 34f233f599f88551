using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Engine;
using UILib;

namespace Kelmo;

/// <summary>
/// An outline that a shader draws around the characters of a text. Each character gets room for it, and the shader is
/// told where in the texture the character ends and others begin.
/// </summary>
public class TextOutline : PictureEdges
{
    const string ShaderName = "UI/Text Outline";
    const float ShortestEdge = 1e-5f;

    static readonly int colourId = Shader.PropertyId("_OutlineColor");
    static readonly int widthId = Shader.PropertyId("_OutlineWidth");

    /// <summary>Written directly, it is seen with the next call of a setter.</summary>
    public Colour OutlineColor = Colour.White;

    /// <summary>In units of the canvas.</summary>
    public float OutlineWidth = 0.5f;

    Material? material;

    /// <summary>None before the first frame in which the text is seen.</summary>
    internal override Material? Material => material.OrNull();

    public override void ModifyMesh(VertexStream stream)
    {
        if (IsActive() && IsMaterialOn)
            stream.ChangeCorners(OutlineWidth, Expand);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);

    public void SetAlpha(float alpha) => SetColor(OutlineColor with { A = alpha });

    public void SetColor(Colour colour)
    {
        OutlineColor = colour;
        material.OrNull()?.SetColour(colourId, colour);
    }

    public void SetWidth(int width)
    {
        OutlineWidth = width;
        material.OrNull()?.SetFloat(widthId, width);
    }

    protected override void OnStart()
    {
        if (Graphic is not { } graphic || ShaderRegistry.Current.FindShader(ShaderName) is not { } shader)
            return;
        material = new Material(shader);
        material.SetColour(colourId, OutlineColor);
        material.SetFloat(widthId, OutlineWidth);
        graphic.Material = material;
        OpenChannels();
    }

    protected override void OnDestroyed()
    {
        if (material != null && Graphic is { } graphic && graphic.Material == material)
            graphic.Material = null;
        DestroyNow(material, true);
    }

    internal static void Expand(List<UiVertex> corners, float width)
    {
        for (var i = 0; i + 2 < corners.Count; i += 3)
            Expand(CollectionsMarshal.AsSpan(corners).Slice(i, 3), width);
    }

    /// <summary>One half of a character. Its upright edge and its level one show how the texture lies.</summary>
    static void Expand(Span<UiVertex> triangle, float width)
    {
        var (a, b, c) = (triangle[0], triangle[1], triangle[2]);
        var (first, second) = (Flat(b.Position - a.Position), Flat(c.Position - b.Position));
        if (first.Length() <= ShortestEdge || second.Length() <= ShortestEdge)
            return;
        var (level, levelUv, upright, uprightUv) = (second, c.Uv0 - b.Uv0, first, b.Uv0 - a.Uv0);
        if (Math.Abs(first.X) / first.Length() > Math.Abs(second.X) / second.Length())
            (level, levelUv, upright, uprightUv) = (upright, uprightUv, level, levelUv);
        levelUv *= (level.X > 0 ? 1 : -1) / level.Length();
        uprightUv *= (upright.Y > 0 ? 1 : -1) / upright.Length();

        var centre = Flat(Vector3.Min(Vector3.Min(a.Position, b.Position), c.Position)
            + Vector3.Max(Vector3.Max(a.Position, b.Position), c.Position)) / 2;
        var (uvMin, uvMax) = (
            Vector4.Min(Vector4.Min(a.Uv0, b.Uv0), c.Uv0), Vector4.Max(Vector4.Max(a.Uv0, b.Uv0), c.Uv0));
        foreach (ref var corner in triangle)
        {
            var outward = new Vector2(
                corner.Position.X > centre.X ? width : -width, corner.Position.Y > centre.Y ? width : -width);
            corner.Position += new Vector3(outward, 0);
            corner.Uv0 += levelUv * outward.X + uprightUv * outward.Y;
            (corner.Uv1, corner.Uv2) = (new Vector4(uvMin.X, uvMin.Y, 0, 0), new Vector4(uvMax.X, uvMax.Y, 0, 0));
        }
    }

    static Vector2 Flat(Vector3 vector) => new(vector.X, vector.Y);
}
