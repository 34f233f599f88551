using System.Numerics;
using Jitter2.Collision;

namespace Kelmo.Engine;

/// <summary>
/// Finds the colliders whose boxes a moving box meets, roughly from near to far. Without a direction it stands still.
/// </summary>
internal ref struct TreeWalk
{
    readonly ReadOnlySpan<DynamicTree.Node> nodes;
    readonly Span<int> waiting;
    readonly Vector3 origin;
    readonly Vector3 direction;
    readonly Vector3 inverse;
    readonly Vector3 extents;
    int count;

    /// <param name="waiting">Room for the nodes still to be seen: see <see cref="Room"/>.</param>
    public TreeWalk(DynamicTree tree, Span<int> waiting, Vector3 origin, Vector3 direction, Vector3 extents)
    {
        nodes = tree.Nodes;
        this.waiting = waiting;
        (this.origin, this.direction, this.extents, inverse) = (origin, direction, extents, Slabs.Inverse(direction));
        if (tree.Root != DynamicTree.NullNode)
            waiting[count++] = tree.Root;
    }

    public static int Room(DynamicTree tree) =>
        tree.Root == DynamicTree.NullNode ? 1 : tree.Nodes[tree.Root].Height + 2;

    /// <summary>Null at the end. The distance may shrink from call to call.</summary>
    public IColliderPart? Next(float distance)
    {
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            ref readonly var box = ref node.ExpandedBox;
            if (!Slabs.Crosses(
                (Vector3)box.Min - extents, (Vector3)box.Max + extents, origin, inverse, distance, out _))
                continue;
            if (node.IsLeaf)
                return (IColliderPart)node.Proxy!;
            var between = (Vector3)nodes[node.Right].ExpandedBox.Center - (Vector3)nodes[node.Left].ExpandedBox.Center;
            var isLeftNear = Vector3.Dot(between, direction) >= 0;
            waiting[count++] = isLeftNear ? node.Right : node.Left;
            waiting[count++] = isLeftNear ? node.Left : node.Right;
        }

        return null;
    }
}
