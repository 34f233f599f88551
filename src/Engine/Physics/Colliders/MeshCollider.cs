using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// The triangles of a mesh, solid from their front, or the convex skin around them. Bodies that move freely bump into
/// others only as a convex skin. A mesh that changes is assigned again.
/// </summary>
public sealed class MeshCollider : Collider
{
    Mesh? mesh;
    bool isConvex;

    /// <summary>At first the mesh that the object draws.</summary>
    [Stored]
    public Mesh? Mesh
    {
        get => mesh.OrNull();
        set
        {
            mesh = value;
            MarkOld();
        }
    }

    [Stored]
    public bool IsConvex
    {
        get => isConvex;
        set
        {
            isConvex = value;
            MarkOld();
        }
    }

    private protected override Bounds LocalBounds => Mesh?.Bounds ?? default;

    internal override IColliderPart? MakePart(Vector3 scale)
    {
        if (Mesh is not { VertexCount: > 0 } shape)
            return null;
        if (isConvex)
            return new HullPart(this, shape.Positions, scale);
        var part = new MeshPart(this, TriangleTree.Of(shape));
        part.Put(Matrix.CreateScale(scale));
        return part;
    }

    private protected override void OnAttached()
    {
        base.OnAttached();
        mesh ??= (SceneObject.FindComponent(typeof(MeshFilter)) as MeshFilter)?.SharedMesh;
    }
}
