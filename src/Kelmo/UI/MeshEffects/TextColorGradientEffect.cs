using Kelmo.Engine;

namespace UILib;

/// <summary>Colours each character of a text from top to bottom.</summary>
public class TextColorGradientEffect : UiMeshEffect
{
    public Colour topColor = new(1, 0, 0);
    public Colour bottomColor = new(0, 0, 1);

    public override void ModifyMesh(VertexStream stream)
    {
        if (IsActive())
            stream.ColourGlyphs(topColor, bottomColor);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
