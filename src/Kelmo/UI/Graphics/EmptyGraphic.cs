/*
 * Overrides the dirty marks and the mesh filling with empty bodies, so no vertices are written.
 */
using Kelmo.Engine;

namespace UILib;

/// <summary>Takes hits and draws nothing.</summary>
public class EmptyGraphic : MaskableGraphic
{
    public override void MarkMaterialDirty()
    {
    }

    public override void MarkVerticesDirty()
    {
    }

    protected override void FillMesh(VertexStream stream)
    {
    }
}
