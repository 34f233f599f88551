namespace Kelmo.Engine;

/// <summary>The mesh that a mesh renderer on the same object draws.</summary>
public sealed class MeshFilter : Component
{
    Mesh? mesh;
    bool ownsMesh;

    [Stored("Mesh")]
    public Mesh? SharedMesh
    {
        get => mesh;
        set
        {
            mesh = value;
            ownsMesh = false;
            Owner?.Node.Report(MoveWatch.Renderer);
        }
    }

    /// <summary>A copy for this object alone, made when it is first asked for. Whoever asked destroys it.</summary>
    public Mesh? Mesh
    {
        get
        {
            if (!ownsMesh && mesh != null)
            {
                mesh = mesh.Clone();
                ownsMesh = true;
            }

            return mesh;
        }
        set
        {
            SharedMesh = value;
            ownsMesh = true;
        }
    }
}
