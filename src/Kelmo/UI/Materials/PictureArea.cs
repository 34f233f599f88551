using System.Numerics;
using Kelmo.Engine;
using UILib;

namespace Kelmo;

/// <summary>
/// Tells the shader where the picture of a graphic ends in its texture: others may lie beside it. Each character of a
/// text is a picture, and gets room for what spreads around it.
/// </summary>
sealed class PictureArea : PictureEdges
{
    /// <summary>In units of the canvas.</summary>
    [Stored]
    float reach;

    [Stored]
    Material? material;

    internal override Material? Material => material.OrNull();

    public static void Mark(MaskableGraphic graphic, Material material, float reach)
    {
        var area = graphic.SceneObject.FindOrAdd<PictureArea>();
        (area.material, area.reach) = (material, reach);
        area.OpenChannels();
        graphic.MarkVerticesDirty();
    }

    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsMaterialOn)
            return;
        if (SceneObject.FindComponent<TextLabel>() != null)
            stream.ChangeCorners(reach, TextOutline.Expand);
        else
            MarkWhole(stream);
    }

    static void MarkWhole(VertexStream stream)
    {
        var (min, max) = (new Vector4(float.MaxValue), new Vector4(float.MinValue));
        foreach (ref readonly var vertex in stream.Vertices)
            (min, max) = (Vector4.Min(min, vertex.Uv0), Vector4.Max(max, vertex.Uv0));
        stream.ExtraUvs.Fill(new ExtraUvs(min with { Z = 1 }, max, default));
    }
}
