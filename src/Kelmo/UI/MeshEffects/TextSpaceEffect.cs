using Kelmo.Engine;

namespace UILib;

/// <summary>Puts more room between the characters of a text.</summary>
public class TextSpaceEffect : UiMeshEffect
{
    /// <summary>Units from each character to the next.</summary>
    public float textSpace = 1;

    public override void ModifyMesh(VertexStream stream)
    {
        if (IsActive())
            stream.SpreadGlyphs(SceneObject.FindComponent<Text>(), textSpace);
    }

    public override void ModifyMesh(Mesh mesh) => base.ModifyMesh(mesh);
}
