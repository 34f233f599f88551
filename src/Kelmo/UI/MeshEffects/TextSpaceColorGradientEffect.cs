using Kelmo.Engine;

namespace UILib;

/// <summary>More room between the characters of a text, each coloured from top to bottom.</summary>
public class TextSpaceColorGradientEffect : UiMeshEffect
{
    /// <summary>Units from each character to the next.</summary>
    public float textSpace = 1;

    public Colour topColor = new(1, 0, 0);
    public Colour bottomColor = new(0, 0, 1);

    public override void ModifyMesh(VertexStream stream)
    {
        if (!IsActive())
            return;
        stream.SpreadGlyphs(SceneObject.FindComponent<Text>(), textSpace);
        stream.ColourGlyphs(topColor, bottomColor);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
