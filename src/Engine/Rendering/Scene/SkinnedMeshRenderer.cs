using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Draws a mesh whose vertices follow bones.</summary>
public class SkinnedMeshRenderer : Renderer
{
    Mesh? mesh;
    Transform?[] bones = [];
    Node[] nodes = [];
    Bounds? localBounds;

    [Stored("Mesh")]
    public Mesh? SharedMesh
    {
        get => mesh.OrNull();
        set => mesh = value;
    }

    /// <summary>In the order of the mesh's bind poses.</summary>
    [Stored]
    public Transform[] Bones
    {
        get => [.. bones!];
        set
        {
            bones = [.. value];
            nodes = [];
        }
    }

    /// <summary>The local bounds move with it; without one, with the renderer's own object.</summary>
    [Stored]
    public Transform? RootBone { get; set; }

    /// <summary>In the space of the root bone. Those of the mesh until they are set.</summary>
    [Stored]
    public Bounds LocalBounds
    {
        get => localBounds ?? SharedMesh?.Bounds ?? default;
        set => localBounds = value;
    }

    [Stored]
    public bool UpdateWhenOffscreen { get; set; }

    /// <summary>Kept; up to four bones move a vertex.</summary>
    [Stored]
    public int BonesPerVertex { get; set; }

    private protected override Bounds WorldBounds => LocalBounds.Transformed((RootBone ?? Transform).Node.World);

    private protected override bool MovesByItself => true;

    internal override bool TakesProjections =>
        FirstMaterial is { } first && first.RenderQueue < CameraDraw.FirstTransparentQueue;

    internal override void Emit(CameraDraw draw, int slot)
    {
        if (SharedMesh is not { } shown)
            return;
        if (nodes.Length != bones.Length)
            nodes = Array.ConvertAll(bones, bone => (bone ?? Transform).Node);
        var place = nodes.Length == 0 || !shown.HasSkin
            ? draw.AddObject(SceneObject.Node.World)
            : draw.AddSkin(nodes, MemoryMarshal.Cast<Matrix4x4, Matrix>(shown.BindPoses));
        Emit(draw, shown, place);
    }
}
