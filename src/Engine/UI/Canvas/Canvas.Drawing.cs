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
            DistanceFrom(draw.Camera));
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
    /// Decides between canvases that sort alike, for draws and for hits. Over the screen and before a camera the last
    /// one in the tree is in front: it counts as no farther than those behind it, and as a trace nearer.
    /// </summary>
    internal float DistanceFrom(Camera? through)
    {
        const float trace = 4e-6f;
        if (through == null)
            return 1 - TreePlace * trace;
        var root = RootCanvas;
        var (distance, first) = (Distance(through, root), root.TreePlace);
        var (canvases, camera) = (Runtime.Current.Canvases.Canvases, root.PixelCamera);
        for (var i = 0; i < canvases.Count && camera != null; i++)
        {
            var other = canvases[i];
            if (!other.IsRoot || other.TreePlace >= root.TreePlace || other.PixelCamera != camera)
                continue;
            first = Math.Min(first, other.TreePlace);
            if (other.HoldsEqual(this))
                distance = Math.Min(distance, Distance(through, other));
        }

        return distance * (1 - (TreePlace - first) * trace);
    }

    static float Distance(Camera through, Canvas root)
    {
        var place = Vector3.Transform(root.Rect.Position, through.WorldToCameraMatrix);
        return through.Orthographic ? -place.Z : place.Length();
    }

    /// <summary>The canvas, or one on it, sorts like the other one.</summary>
    bool HoldsEqual(Canvas other)
    {
        if (Sorter.sortingOrder == other.sortingOrder && SortingLayerId == other.SortingLayerId)
            return true;
        foreach (var canvas in nested)
            if (canvas.HoldsEqual(other))
                return true;
        return false;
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
