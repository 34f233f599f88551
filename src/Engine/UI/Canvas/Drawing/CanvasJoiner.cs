/*
 * Rebuilds the joined mesh of one sorting canvas from the node tree. Join clears the mesh, walks
 * down from the canvas's node and finishes the mesh even when the canvas is hidden, which leaves
 * it empty. On the way down Walk carries the matrix to the root canvas, the group alpha, the mask
 * depth and the nearest canvas, and Add turns each visible graphic into a piece with a look.
 * Parents are added before their children, and siblings in child order.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Walks a canvas in drawing order and puts the meshes of its graphics together.</summary>
internal readonly struct CanvasJoiner(CanvasMesh mesh, Canvas sorter)
{
    readonly Canvas root = sorter.RootCanvas;

    public void Join()
    {
        mesh.Clear();
        var rect = sorter.Rect;
        if (sorter.IsShown)
        {
            // This is the matrix of the parent, not of the canvas itself, since Walk applies the
            // node's own place.
            var toRoot = sorter.IsRoot
                ? Matrix.Identity
                : UiHierarchy.ToAncestor(rect.Node.Parent, root.Rect.Node);
            Walk(rect.Node, toRoot, AlphaAbove(rect.Node), 0, sorter);
        }

        mesh.Finish();
    }

    /// <summary>
    /// Leaves out the node's own group, which Walk multiplies in itself, but still stops there if
    /// that group ignores its parents. Groups of 0.5 and 0.8 above give 0.4.
    /// </summary>
    static float AlphaAbove(Node node)
    {
        var alpha = 1f;
        for (var above = node; above != null; above = above.Parent)
        {
            var group = above.Rect?.Group is { IsRunning: true } running ? running : null;
            if (group != null && above != node)
                alpha *= group.Alpha;
            if (group is { IgnoreParents: true })
                break;
        }

        return alpha;
    }

    /// <summary>
    /// An inactive node hides its whole subtree. A node without a rectangle draws nothing but still
    /// passes its place on to its children.
    /// </summary>
    void Walk(Node node, in Matrix toRootOfParent, float alpha, int maskDepth, Canvas owner)
    {
        if (!node.Owner.Active)
            return;
        var toRoot = node == root.Rect.Node ? Matrix.Identity : Place(node, toRootOfParent);
        if (node.Rect is not { } rect)
        {
            WalkChildren(node, toRoot, alpha, maskDepth, owner);
            return;
        }

        // A nested canvas that sorts for itself, or is not running, is left out with all below it.
        // Otherwise its graphics join this mesh, and it becomes the owner that gives them layer
        // and extra channels.
        if (rect.OwnCanvas is { } canvas && !ReferenceEquals(canvas, sorter))
        {
            if (!canvas.IsRunning || canvas.OverrideSorting)
                return;
            owner = canvas;
        }

        if (rect.Group is { IsRunning: true } group)
            alpha = group.IgnoreParents ? group.Alpha : alpha * group.Alpha;
        var mask = rect.Mask is { } own && own.MaskEnabled() ? own : null;
        var graphic = rect.Graphic is { IsRunning: true } running ? running : null;
        if (graphic != null)
            Add(graphic, mask, toRoot, alpha, maskDepth, owner);
        // Children of a mask are tested one level deeper, so the shape has to be added before them
        // and removed after them, both times with the mask's own depth.
        WalkChildren(node, toRoot, alpha, mask == null ? maskDepth : maskDepth + 1, owner);

        // The same triangles once more take the shape out of the stencil again.
        if (mask != null)
            Add(graphic!, mask, toRoot, alpha, maskDepth, owner, isEnd: true);
    }

    void WalkChildren(Node node, in Matrix toRoot, float alpha, int maskDepth, Canvas owner)
    {
        for (var i = 0; i < node.Children.Count; i++)
            Walk(node.Children[i], toRoot, alpha, maskDepth, owner);
    }

    /// <summary>Most rectangles are neither turned nor scaled: then only the place has to be added.</summary>
    static Matrix Place(Node node, in Matrix parent)
    {
        // Without turn or scale the parent's axes stay valid. A child at (10, 5) under a parent
        // scaled by 2 and placed at (100, 0) lands at (120, 10).
        if (node.LocalRotation != Quaternion.Identity || node.LocalScale != Vector3.One)
            return node.LocalMatrix() * parent;
        var matrix = parent;
        matrix.Translation = Vector3.Transform(node.LocalPosition, parent);
        return matrix;
    }

    void Add(
        Graphic graphic, Mask? mask, Matrix toRoot, float alpha, int maskDepth, Canvas owner, bool isEnd = false)
    {
        var renderer = graphic.CanvasRenderer;
        // A fully transparent graphic is skipped unless it carries a mask, whose shape must reach
        // the stencil even when it cannot be seen.
        if (renderer.IsCulled || renderer.Mesh.IndexCount == 0 || renderer.Colour.A * alpha <= 0 && mask == null)
            return;
        if (graphic.SnapsToPixels)
            Snap(ref toRoot);
        var isMasked = maskDepth > 0 && graphic is not MaskableGraphic { Maskable: false };
        var look = new CanvasLook(
            isEnd || mask is { ShowMaskGraphic: false } ? Canvas.MaskMaterial : renderer.Material,
            renderer.Texture,
            isEnd ? Mask.Lower(maskDepth)
                : mask != null ? Mask.Raise(maskDepth)
                : isMasked ? Mask.Test(maskDepth)
                : null,
            renderer.IsClipping ? renderer.ClipArea : null,
            owner.SceneObject.Layer);
        mesh.Add(new CanvasPiece(renderer, toRoot, alpha, owner.ExtraChannels), look);
        if (mask != null)
            renderer.Piece = -1;
    }

    /// <summary>Text is drawn for whole pixels and must stand on them.</summary>
    void Snap(ref Matrix toRoot)
    {
        // Rounding fits only upright, unscaled graphics on a screen canvas. Distances are measured
        // in pixels from the root's lower corner: at scale 2 and corner 0, 10.3 becomes 20.6,
        // rounds to 21 and returns as 10.5.
        if (root.RenderMode == CanvasRenderMode.InWorld || toRoot.M11 != 1 || toRoot.M22 != 1 || toRoot.M12 != 0)
            return;
        var corner = root.Rect.Rect.MinCorner;
        var scale = root.ScaleFactor;
        toRoot.M41 = MathF.Round((toRoot.M41 - corner.X) * scale) / scale + corner.X;
        toRoot.M42 = MathF.Round((toRoot.M42 - corner.Y) * scale) / scale + corner.Y;
    }
}
