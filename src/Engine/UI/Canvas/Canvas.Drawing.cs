using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

// What cameras see of a canvas, and its place among everything else that is drawn.
public sealed partial class Canvas : IDrawn
{
    readonly CanvasMesh mesh = new();
    int slot = -1;
    bool isOverlay;
    bool wasOverScreen;

    internal static Material MaskMaterial => Runtime.Current.Canvases.Materials.Mask;

    internal CanvasMesh Mesh => mesh;

    int IDrawn.Slot => slot;

    bool IDrawn.HasNewShape => false;

    bool IDrawn.MovesByItself => false;

    Bounds IDrawn.Bounds => mesh.Bounds.Transformed(RootCanvas.Rect.Node.World);

    int IDrawn.LayerBits => mesh.LayerBits;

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
            SortingDistance(draw, root));
    }

    /// <summary>Puts the graphics together again when one of them changed.</summary>
    internal void JoinIfNeeded()
    {
        if (!ReferenceEquals(Sorter, this))
        {
            LeaveToSorter();
            return;
        }

        if (NeedsJoin)
        {
            NeedsJoin = false;
            Number();
            new CanvasJoiner(mesh, this).Join();
            Runtime.Current.Canvases.Joins++;
        }
        else if (wasOverScreen == IsOverScreen)
        {
            return;
        }

        wasOverScreen = IsOverScreen;
        UpdateSlot();
    }

    /// <summary>Another canvas draws the graphics now: what this one drew itself must go.</summary>
    void LeaveToSorter()
    {
        if (mesh.Batches.Count == 0)
            return;
        mesh.Clear();
        UpdateSlot();
    }

    /// <summary>
    /// Nothing but the distance decides between draws that sort alike, so later canvases count as a trace nearer.
    /// </summary>
    float SortingDistance(CameraDraw draw, Canvas root)
    {
        const float trace = 4e-6f;
        return draw.Camera == null
            ? 1 - TreePlace * trace
            : draw.DistanceTo(root.Rect.Position) * (1 - (TreePlace - root.TreePlace) * trace);
    }

    /// <summary>From a rectangle's space into that of the root canvas.</summary>
    internal Matrix ToRoot(UiRect rect) => rect.Node.World * Maths.Invert(RootCanvas.Rect.Node.World);

    static bool IsBehind(Canvas canvas, Canvas other)
    {
        if (canvas.SortingLayerId != other.SortingLayerId)
            return canvas.SortingLayerId < other.SortingLayerId;
        return canvas.SortingOrder != other.SortingOrder
            ? canvas.SortingOrder < other.SortingOrder
            : canvas.TreePlace < other.TreePlace;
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
