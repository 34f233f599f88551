/*
 * Puts a random tree of rectangles, canvases, masks, labels and layout groups through thousands of
 * changes. Each step makes one change and drops destroyed rectangles from the shared list; every
 * tenth step updates the canvases, and every fiftieth runs Check. Check works out sizes, places,
 * canvases, clipping and drawn counts from the tree itself, then rebuilds all shown canvases and
 * expects the same drawing. CheckMasks does the part about clipping.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>
/// Changes a tree of rectangles at random and compares what is kept up step by step with what the tree says.
/// </summary>
[Collection("Engine")]
public sealed class RandomTreeTests : UiWorld
{
    static readonly int Steps = Endurance.Choose(3000, 300_000);

    /// <summary>
    /// The seed is fixed, so the same sequence of changes comes back in each run.
    /// </summary>
    readonly Random random = new(7);
    readonly Font font = new();
    /// <summary>
    /// Null is a choice too: an image must also cope with losing its sprite.
    /// </summary>
    readonly Sprite?[] sprites = [null, Sprite.Create(new Texture2D(4, 4)), Sprite.Create(new Texture2D(4, 4))];
    readonly List<UiRect> rects = [];

    [Fact]
    public void Everything_kept_up_step_by_step_agrees_with_the_tree()
    {
        for (var step = 0; step < Steps; step++)
        {
            Change();
            // Destroying a rectangle takes along those below it, which are still listed here.
            // Destroyed objects compare equal to null, and Any must not return one.
            rects.RemoveAll(static rect => rect == null);
            // Up to ten changes pile up between updates, so they also meet in combination.
            if (step % 10 == 0)
                Canvas.UpdateAll();
            if (step % 50 == 0)
                Check();
        }

        Assert.Empty(EngineEar.Lines);
    }

    void Change()
    {
        // The && binds first: below 40 rectangles a step only adds, from 40 to 119 it adds one
        // time in twelve, and at 120 it stops adding. The changes further down therefore start
        // with a tree of 40.
        if (rects.Count < 40 || random.Next(12) == 0 && rects.Count < 120)
        {
            // The count is tested first, because Any fails on an empty list.
            var added = Below(rects.Count == 0 || random.Next(4) == 0 ? Root : Any(), "part", Kind());
            if (added.Graphic is TextLabel text)
                (text.Font, text.Text) = (font, "88");
            rects.Add(added);
            return;
        }

        var rect = Any();
        // A case whose condition fails leaves the tree as it is, except 12, which tries a label
        // first and then an image.
        switch (random.Next(17))
        {
            // The minimum may lie beyond the maximum. With anchors 0.75 and 0.25 in a parent 200
            // wide and a SizeDelta of 50, the width is 200 * -0.5 + 50 = -50, and Check expects
            // just that.
            case 0:
                (rect.AnchorMin, rect.AnchorMax) = (Point(), Point());
                break;
            case 1:
                (rect.Pivot, rect.SizeDelta) = (Point(), Point() * 200);
                break;
            case 2:
                rect.LocalPosition = new Vector3(Point() * 100, 0);
                break;
            case 3 or 4:
                // One time in sixty the rectangle leaves the root altogether, so it may end up
                // without a canvas. A parent below the rectangle is refused, since that would make
                // a loop.
                var parent = random.Next(60) == 0 ? null : random.Next(6) == 0 ? Root.Transform : Any();
                if (parent == null || !parent.IsChildOf(rect))
                    rect.SetParent(parent, random.Next(2) == 0);
                // Takes back any scale that came from keeping the place in the world.
                rect.LocalScale = Vector3.One;
                break;
            case 5:
                rect.SceneObject.SetActive(random.Next(10) > 0);
                break;
            case 6 when random.Next(4) == 0:
                EngineObject.DestroyNow(rect.SceneObject);
                break;
            // Index 0 is left alone, as a rectangle with nothing else on it still has one part.
            case 7 when rect.SceneObject.Parts.Length > 1:
                if (rect.SceneObject.Parts[random.Next(1, rect.SceneObject.Parts.Length)] is SwitchableComponent part)
                    part.Enabled = !part.Enabled;
                break;
            // Parts go from the end, so a Mask goes before the Image it was added with. Once only
            // the first part is left, case 9 can give the object a new kind.
            case 8 when rect.SceneObject.Parts.Length > 1:
                EngineObject.DestroyNow(rect.SceneObject.Parts[^1]);
                break;
            case 9 when rect.SceneObject.Parts.Length == 1:
                foreach (var type in Kind())
                    rect.SceneObject.AddComponent(type);
                break;
            case 10:
                rect.SetSiblingIndex(random.Next(5));
                break;
            case 11 when rect.OwnCanvas is { } canvas:
                canvas.OverrideSorting = !canvas.OverrideSorting;
                break;
            case 12 or 13 when rect.Graphic is TextLabel label:
                // Zero characters are possible, which leaves a label with nothing to draw.
                label.Text = new string('8', random.Next(12));
                break;
            case 12 when rect.Graphic is Image image:
                image.Sprite = sprites[random.Next(sprites.Length)];
                break;
            case 14 when rect.Graphic is { } graphic:
                graphic.Colour = new Colour(1, 1, random.Next(3) / 2f);
                // Alpha becomes 0, 0.5 or 1. At 0 a graphic drops out of the drawn count in Check
                // unless it serves as a mask.
                graphic.FadeAlpha(random.Next(3) / 2f, 0, true);
                break;
            case 15 when rect.Group is { } group:
                // Gives 0.5 or 1, never 0.
                group.Alpha = random.Next(1, 3) / 2f;
                break;
            case 16 when random.Next(10) == 0:
                Root.ScaleFactor = 1 + random.Next(3) / 2f;
                Runtime.Current.Rendering.ScreenSize = (1280 + random.Next(3), 720);
                break;
        }
    }

    void Check()
    {
        Canvas.UpdateAll();
        var canvases = rects.Select(static rect => rect.OwnCanvas).OfType<Canvas>().Append(Root).ToList();
        foreach (var rect in rects)
        {
            var parent = rect.Parent as UiRect;
            var room = parent == null ? Vector2.Zero : parent.Rect.Size;
            // Size is the parent's room between the anchors plus SizeDelta; without a parent
            // rectangle the room is zero and SizeDelta alone counts.
            Assert.Equal(room * (rect.AnchorMax - rect.AnchorMin) + rect.SizeDelta, rect.Rect.Size);
            // The pivot picks the point between the anchors from which AnchoredPosition is
            // measured: anchors 0.25 and 0.75 with pivot 0.5 give 0.5, the middle of the parent.
            var fraction = rect.AnchorMin + (rect.AnchorMax - rect.AnchorMin) * rect.Pivot;
            var anchor = parent == null ? Vector2.Zero : parent.Rect.MinCorner + room * fraction;
            var place = new Vector2(rect.LocalPosition.X, rect.LocalPosition.Y);
            // The tolerance grows with the distance, as float errors do: 5.05 at a length of 100.
            Assert.InRange(Vector2.Distance(anchor + rect.AnchoredPosition, place), 0, 0.05f * (1 + place.Length()));
            var nearest = (Canvas?)rect.SceneObject.ComponentsAbove(typeof(Canvas), true).FirstOrDefault();
            Assert.True(nearest == rect.Canvas, "canvas");
            if (nearest == null || rect.Graphic is not { } graphic)
                continue;
            // Must hold in both directions: a graphic that was switched off has to leave the list
            // as well.
            Assert.Equal(graphic.IsActiveAndEnabled, nearest.HitList.Contains(graphic));
            if (nearest.IsShown && graphic.IsActiveAndEnabled)
                CheckMasks(rect, graphic.CanvasRenderer);
        }

        foreach (var canvas in canvases)
        {
            // Starts at the parent, because a search from the canvas's own object would find the
            // canvas itself.
            var above = canvas.Rect.ParentRect.OrNull()?.SceneObject.ComponentsAbove(typeof(Canvas), true);
            Assert.True((Canvas?)above?.FirstOrDefault() == canvas.ParentCanvas, "parent canvas");
            // A canvas sorted by another one is drawn there, so batches of its own would show it a
            // second time.
            Assert.True(canvas.Sorter == canvas || !canvas.IsShown || canvas.Mesh.Batches.Count == 0, "drawn twice");
        }

        var drawn = rects.Where(static rect => rect.Canvas is { IsShown: true }
            && rect.Graphic is { IsActiveAndEnabled: true, CanvasRenderer.IsCulled: false });
        var sorters = canvases.Where(static canvas => canvas.IsShown && canvas.Sorter == canvas);
        // Counts what should be drawn from the tree and compares it with the renderers found in
        // the meshes. A mask counts even at alpha 0, because its shape is still needed for
        // clipping. Distinct counts a renderer once, however many pieces it has.
        Assert.Equal(
            drawn.Count(static rect => rect.Graphic!.CanvasRenderer is { Mesh.IndexCount: > 0 } renderer
                && (renderer.Colour.A > 0 || rect.Mask.OrNull()?.MaskEnabled() == true)),
            sorters.Sum(static canvas => canvas.Mesh.Pieces.Select(static piece => piece.Renderer).Distinct().Count()));

        // ToList fixes the choice and the order here, so kept[i] and shown[i] stay the same canvas
        // after the rebuild.
        var shown = canvases.Where(static canvas => canvas.IsShown).ToList();
        var kept = shown.ConvertAll(static canvas => new DrawnCanvas(canvas));
        // With all vertices, materials and orders marked, the update below has to build anew what
        // was kept up in steps until now.
        foreach (var rect in rects)
        {
            rect.Graphic.OrNull()?.MarkVerticesDirty();
            rect.Graphic.OrNull()?.MarkMaterialDirty();
        }

        foreach (var canvas in shown)
            canvas.MarkOrderChanged();
        Canvas.UpdateAll();
        for (var i = 0; i < shown.Count; i++)
            kept[i].AssertSame(new DrawnCanvas(shown[i]));
    }

    /// <summary>A graphic is clipped by the masks above it, up to the canvas that sorts by itself.</summary>
    static void CheckMasks(UiRect rect, CanvasRenderer renderer)
    {
        var isMasked = false;
        for (var above = rect; above != null && !isMasked; above = above.Parent as UiRect)
        {
            // A RectMask2D clips what is below it, not the graphic on its own object, so the first
            // round never counts.
            isMasked = above != rect
                && above.SceneObject.FindComponent(typeof(RectMask2D)) is RectMask2D { IsActiveAndEnabled: true };
            // Tested after the mask, so a mask on the sorting canvas's own object would still
            // count, while those further up do not.
            if (above.OwnCanvas is { IsActiveAndEnabled: true } canvas && canvas.Sorter == canvas)
                break;
        }

        Assert.True(isMasked ? renderer.IsClipping || renderer.IsCulled : !renderer.IsClipping && !renderer.IsCulled, "clip");
        // The material is compared only where the renderer is not culled.
        if (!renderer.IsCulled)
            Assert.Same(rect.Graphic!.RenderMaterial, renderer.Material);
    }

    UiRect Any() => rects[random.Next(rects.Count)];

    /// <summary>
    /// Quarters from 0 to 1 on each axis, so the edges and equal anchors turn up often.
    /// </summary>
    Vector2 Point() => new(random.Next(5) / 4f, random.Next(5) / 4f);

    /// <summary>
    /// Of fifteen draws, 0 to 6 give one kind each, 7 to 9 a label and 10 to 14 a plain image, so
    /// about a third of the parts are plain images.
    /// </summary>
    Type[] Kind() => random.Next(15) switch
    {
        0 => [typeof(Canvas)],
        1 => [typeof(VerticalLayoutGroup)],
        2 => [typeof(GridLayoutGroup)],
        3 => [typeof(RectMask2D)],
        4 => [typeof(UiGroup)],
        5 => [typeof(LayoutElement)],
        6 => [typeof(Image), typeof(Mask)],
        < 10 => [typeof(TextLabel)],
        _ => [typeof(Image)],
    };
}
