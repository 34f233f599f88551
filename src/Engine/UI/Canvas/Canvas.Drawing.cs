using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

// What cameras see of a canvas, and its place among everything else that is drawn.
public sealed partial class Canvas : IDrawn
{
    readonly CanvasMesh mesh = new();
    int slot = -1;
    bool isOverlay;

    internal static Material MaskMaterial => Runtime.Current.Canvases.Materials.Mask;

    internal CanvasMesh Mesh => mesh;

    int IDrawn.Slot => slot;

    bool IDrawn.HasNewShape => false;

    bool IDrawn.MovesByItself => false;

    Bounds IDrawn.Bounds => mesh.Bounds.Transformed(RootCanvas.Rect.Node.World);

    int IDrawn.Layer => SceneObject.Layer;

    /// <summary>Drawn after all cameras, without one.</summary>
    internal bool IsOverScreen => RenderMode == CanvasRenderMode.OverScreen
        || RenderMode == CanvasRenderMode.BeforeCamera && Camera == null;

    void IDrawn.Emit(CameraDraw draw, int slot) => Emit(draw);

    void IDrawn.OnSeen(bool isSeen)
    {
    }

    internal void Emit(CameraDraw draw)
    {
        if (mesh.Batches.Count == 0)
            return;
        var root = RootCanvas;
        if (root.RenderMode == CanvasRenderMode.BeforeCamera && !ReferenceEquals(draw.Camera, root.Camera))
            return;
        mesh.Emit(
            draw, draw.AddObject(root.Rect.Node.World), CameraDraw.SortingKey(SortingLayerId, SortingOrder),
            draw.DistanceTo(root.Rect.Position));
    }

    /// <summary>Puts the graphics together again when one of them changed.</summary>
    internal void JoinIfNeeded()
    {
        if (!NeedsJoin || !ReferenceEquals(Sorter, this))
            return;
        NeedsJoin = false;
        Number();
        new CanvasJoiner(mesh, this).Join();
        Runtime.Current.Canvases.Joins++;
        UpdateSlot();
    }

    /// <summary>From a rectangle's space into that of the root canvas.</summary>
    internal Matrix ToRoot(UiRect rect) => rect.Node.World * Maths.Invert(RootCanvas.Rect.Node.World);

    static bool IsBehind(Canvas canvas, Canvas other)
    {
        if (canvas.SortingLayerId != other.SortingLayerId)
            return canvas.SortingLayerId < other.SortingLayerId;
        return canvas.SortingOrder != other.SortingOrder
            ? canvas.SortingOrder < other.SortingOrder
            : canvas.InstanceId() < other.InstanceId();
    }

    /// <summary>Canvases over the screen are no part of what cameras see.</summary>
    void UpdateSlot()
    {
        var rendering = Runtime.Current.Rendering;
        var isShown = IsShown && mesh.Batches.Count > 0;
        if (isOverlay != (isShown && IsOverScreen))
        {
            isOverlay = !isOverlay;
            if (isOverlay)
                rendering.Overlays.Add(this);
            else
                rendering.Overlays.Remove(this);
        }

        var isSeen = isShown && !IsOverScreen;
        if (isSeen && slot < 0)
        {
            slot = rendering.Scene.Add(this);
            Rect.Node.Watch(MoveWatch.Renderer);
        }
        else if (!isSeen && slot >= 0)
        {
            rendering.Scene.Remove(slot);
            slot = -1;
        }
        else if (isSeen)
        {
            rendering.Scene.Refresh(slot);
        }
    }
}
