/*
 * Hands the mesh of a neighbouring MeshFilter to the draw, placed by the node's world matrix.
 * Bounds and Emit both go through Mesh, so a mesh swapped on the filter is picked up at the next
 * read.
 */
namespace Kelmo.Engine;

/// <summary>Draws the mesh of the mesh filter on the same object, one material for each part.</summary>
public class MeshRenderer : Renderer
{
    MeshFilter? filter;

    private protected override Bounds WorldBounds => BoundsOf(Mesh, SceneObject.Node.World);

    public Mesh? AdditionalStreams { get; set; }

    public int SubMeshStart => 0;

    private protected override Mesh? Mesh
    {
        get
        {
            // The search is repeated only while no filter is known.
            if (filter == null)
                filter = FindFilter();
            return filter?.SharedMesh.OrNull();
        }
    }

    /// <summary>
    /// False without a first material, or from the first transparent queue on.
    /// </summary>
    internal override bool TakesProjections =>
        FirstMaterial is { } first && first.RenderQueue < CameraDraw.FirstTransparentQueue;

    internal override void Emit(CameraDraw draw, int slot)
    {
        if (Mesh is { } mesh)
            Emit(draw, mesh, draw.AddObject(SceneObject.Node.World));
    }

    MeshFilter? FindFilter()
    {
        foreach (var part in SceneObject.Parts)
            if (part is MeshFilter found)
                return found;
        return null;
    }
}
