/*
 * Checks user interface drawing by its pixels. A test builds a canvas as large as the screen,
 * changes something, lets Draw run one step of the engine and compares single pixels of the
 * result. The bodies run inside engine.Run, and the helpers at the end build canvases, panels and
 * images. Positions count from the lower left corner, and what is made without an inset lies
 * around the centre, which is why so many tests look at (160, 90). Some also read the counters of
 * the canvases, to see that a change did not cause more work than it needs.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CanvasDrawingTests(EngineThread engine)
{
    [Fact]
    public void Graphics_are_drawn_in_the_order_of_the_tree() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        Coloured(canvas, "back", 0, 0, 100, 100, new Colour(1, 0, 0));
        Coloured(canvas, "front", 50, 0, 100, 100, new Colour(0, 1, 0));
        var picture = Draw();
        // The two overlap from 50 to 100, where the later sibling must win.
        Assert.Equal(new Colour32(255, 0, 0), picture(10, 50));
        Assert.Equal(new Colour32(0, 255, 0), picture(60, 50));
        Assert.Equal(new Colour32(0, 255, 0), picture(140, 50));
        Assert.NotEqual(new Colour32(0, 255, 0), picture(160, 50));
    });

    [Fact]
    public void One_change_of_a_picture_is_seen_by_itself() => engine.Run(() =>
    {
        // Each check makes one change and draws, so a change that does not mark the picture as
        // outdated is caught before another one can hide it.
        var canvas = Screen(320, 180);
        var (red, green, blue) = (new Colour(1, 0, 0), new Colour(0, 1, 0), new Colour(0, 0, 1));
        var (first, second) = (Sprite.Create(Plain(red)), Sprite.Create(Plain(green)));
        var icon = Coloured(canvas, "icon", 0, 0, 50, 50, Colour.White);
        var raw = UiWorld.Get<RawImage>(UiWorld.Below(canvas, "raw", 50, 50, typeof(RawImage)));
        Check(() => icon.Sprite = first, red);
        Check(() => icon.Sprite = second, green);
        // The override wins over the sprite, which is still the green one.
        Check(() => icon.OverrideSprite = first, red);
        // Clip rectangles are measured from the centre of the canvas, as the full one below shows,
        // so this single unit lies far from the icon in the corner.
        Check(() => icon.CanvasRenderer.Clip(new Rect(0, 0, 1, 1)), new Colour(0, 0, 0));
        Check(() => icon.CanvasRenderer.Clip(new Rect(-160, -90, 320, 180)), red);
        Check(() => icon.CanvasRenderer.Clip(new Rect(0, 0, 1, 1)), new Colour(0, 0, 0));
        Check(icon.CanvasRenderer.StopClipping, red);
        // The material's colour multiplies the picture, and black leaves nothing of it.
        Check(() => icon.Material = new Material(Canvas.DefaultMaterial()) { Colour = new Colour(0, 0, 0) }, new Colour(0, 0, 0));
        Check(() => raw.Texture = first!.Texture, red, 160, 90);
        Check(() => raw.Texture = Plain(blue), blue, 160, 90);

        static void Check(Action change, Colour expected, int x = 25, int y = 25)
        {
            change();
            Assert.Equal((Colour32)expected, Draw()(x, y));
        }
    });

    /// <summary>A graphic without a material of its own hands out the one of all others.</summary>
    [Fact]
    public void What_all_share_stays_whoever_destroys_it_and_tints_all() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var image = Coloured(canvas, "image", 0, 0, 50, 50, Colour.White);
        var label = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "text", 100, 40, typeof(TextLabel)));
        (label.Font, label.FontSize, label.Text) = (Font.CreateDynamic("", 30), 30, "\u2588\u2588");
        var box = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        // Collects the objects that graphics and primitives hand out without having been given
        // their own. Destroying them through one user would take them away from all others.
        EngineObject?[] shared =
        [
            image.Material, image.Material!.Shader, image.MainTexture, label.MainTexture, label.Font!.Material,
            ((MeshRenderer)box.FindComponent(typeof(MeshRenderer))!).SharedMaterial,
            ((MeshFilter)box.FindComponent(typeof(MeshFilter))!).SharedMesh,
        ];
        Draw();
        foreach (var target in shared)
        {
            EngineObject.Destroy(target);
            EngineObject.DestroyNow(target, assets: true);
        }

        Assert.Throws<InvalidOperationException>(() => ((Texture2D)image.MainTexture!).Resize(2, 2));
        // One material colours both the image and the text. White comes last and so puts the
        // shared colour back for whatever draws later.
        foreach (var colour in (Colour[])[new(1, 0, 0), Colour.White])
        {
            image.Material.Colour = colour;
            Draw();
            var picture = Draw();
            Assert.Equal((Colour32)colour, picture(25, 25));
            Assert.Equal((Colour32)colour, picture(130, 90));
        }

        // The comparison with null is the engine's own, which also holds for destroyed objects.
        Assert.DoesNotContain(shared, static target => target == null);
    });

    /// <summary>
    /// The first drawing puts only the letter a into the font's picture. The blocks come later and
    /// have to be added to it, while the sprite's pixels must stay blue. A full block fills its
    /// cell, so a pixel inside it is certain to be white.
    /// </summary>
    [Fact]
    public void New_characters_reach_the_font_and_nothing_else() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        Coloured(canvas, "picture", 0, 0, 100, 100, Colour.White).Sprite = Sprite.Create(Plain(new Colour(0, 0, 1)));
        var label = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "text", 100, 40, typeof(TextLabel)));
        (label.Font, label.FontSize, label.Text) = (Font.CreateDynamic("", 30), 30, "a");
        Draw();
        label.Text = "\u2588\u2588";
        var picture = Draw();
        Assert.Equal(new Colour32(0, 0, 255), picture(50, 50));
        Assert.Equal(new Colour32(255, 255, 255), picture(130, 90));
    });

    /// <summary>
    /// Changing a text may reuse the place it has in the joined drawing data, which the unchanged
    /// count of joins shows. The new text is shorter, so letters left over from the old one would
    /// be seen.
    /// </summary>
    [Fact]
    public void A_text_that_changes_in_its_place_looks_as_if_the_canvas_were_new() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        Coloured(canvas, "back", 0, 0, 320, 180, new Colour(0, 0, 1));
        var label = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "text", 200, 100, typeof(TextLabel)));
        (label.Font, label.FontSize, label.Text) = (Font.CreateDynamic("", 30), 30, "three");
        var before = Picture();
        var joins = Runtime.Current.Canvases.Joins;
        label.Text = "two";
        var changed = Picture();
        Assert.Equal(joins, Runtime.Current.Canvases.Joins);
        Assert.NotEqual(before, changed);
        // Forces the canvas to be put together again, and the result must match the quick way byte
        // for byte.
        canvas.MarkOrderChanged();
        Assert.Equal(Picture(), changed);
    });

    /// <summary>
    /// Letters of all texts with one font share a picture. A hundred sizes of ten digits crowd it,
    /// and the small text must still find its own letters afterwards.
    /// </summary>
    [Fact]
    public void A_text_stays_the_same_while_others_fill_the_picture_of_its_font() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var label = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "text", 200, 100, typeof(TextLabel)));
        (label.Font, label.FontSize, label.Text) = (Font.CreateDynamic("", 30), 30, "three");
        var other = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "other", 4000, 400, typeof(TextLabel)));
        other.Font = label.Font;
        var before = Picture();
        for (var size = 156; size < 256; size++)
        {
            (other.FontSize, other.Text) = (size, "0123456789");
            Runtime.Current.Step();
        }

        // Emptied, so that only the first text can make a difference to the comparison.
        other.Text = "";
        Assert.Equal(before, Picture());
    });

    /// <summary>
    /// The argument says whether the outer mask shows its own graphic. It has to cut its children
    /// in both cases.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Masks_cut_what_is_below_them_and_nothing_else(bool isShown) => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var outer = Coloured(canvas, "outer", 0, 0, 100, 100, new Colour(1, 0, 0));
        UiWorld.Below(outer, "content", 0, 0);
        ((Mask)outer.SceneObject.AddComponent(typeof(Mask))).ShowMaskGraphic = isShown;
        // In screen pixels outer covers 0 to 100, inner 50 to 150 and innermost 0 to 80 on both
        // axes. What is below inner may show only where outer and inner overlap, from 50 to 100.
        var inner = Coloured(outer, "inner", 50, 50, 100, 100, new Colour(0, 1, 0));
        inner.SceneObject.AddComponent(typeof(Mask));
        Coloured(inner, "innermost", -50, -50, 80, 80, new Colour(0, 0, 1));
        // Lies at 110 to 130, outside the outer mask, and is seen only because it is not maskable.
        Coloured(inner, "free", 60, 60, 20, 20, new Colour(1, 0, 1)).Maskable = false;
        Coloured(canvas, "later", 0, 120, 320, 20, new Colour(1, 1, 0));
        var picture = Draw();
        // Innermost covers this pixel too, but inner cuts it away, so only outer itself can show.
        Assert.Equal(isShown ? new Colour32(255, 0, 0) : Empty, picture(10, 10));
        Assert.Equal(new Colour32(0, 0, 255), picture(60, 60));
        Assert.Equal(new Colour32(0, 255, 0), picture(90, 60));
        Assert.Equal(Empty, picture(105, 60));
        Assert.Equal(new Colour32(255, 0, 255), picture(115, 115));
        // A graphic after the masks must be drawn whole, so their effect has to end with their
        // children.
        Assert.Equal(new Colour32(255, 255, 0), picture(300, 130));

        // Without a graphic a mask has no shape and cuts nothing.
        inner.Enabled = false;
        Assert.Equal(new Colour32(0, 0, 255), Draw()(20, 20));
    });

    [Fact]
    public void Rectangle_masks_clip_to_what_they_share() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        // Outer takes the left half of the screen, 0 to 160, and inner reaches from 110 to 210.
        // They share 110 to 160, and the image below them is as wide as the screen.
        var outer = UiWorld.Below(canvas, "outer", typeof(RectMask2D));
        (outer.AnchorMin, outer.AnchorMax, outer.SizeDelta) = (Vector2.Zero, new Vector2(0.5f, 1), Vector2.Zero);
        var inner = UiWorld.Below(outer, "inner", 100, 100, typeof(RectMask2D));
        inner.SetInset(UiEdge.Left, 110, 100);
        var image = Coloured(inner, "image", -110, 0, 320, 100, new Colour(1, 0, 0));
        var picture = Draw();
        // The first pixel is outside inner and the last outside outer, so each mask is seen to cut
        // on its own.
        Assert.Equal((Empty, new Colour32(255, 0, 0), Empty), (picture(105, 90), picture(130, 90), picture(165, 90)));
        // Switching the object off and on makes its parts register again, and after that the
        // disabled mask must not come back into effect.
        inner.SceneObject.SetActive(false);
        inner.SceneObject.SetActive(true);
        ((RectMask2D)inner.SceneObject.FindComponent(typeof(RectMask2D))!).Enabled = false;
        picture = Draw();
        Assert.Equal((new Colour32(255, 0, 0), Empty), (picture(105, 90), picture(165, 90)));
        Assert.False(image.CanvasRenderer.IsCulled);
    });

    [Fact]
    public void What_leaves_a_rectangle_mask_is_seen_whole() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        // The mask is a small square at the centre. The image lies from 55 to 105 across and 35 to
        // 85 up, so the tested pixel is in the image but outside the mask.
        var mask = UiWorld.Below(canvas, "mask", 10, 10, typeof(RectMask2D));
        var nested = UiWorld.Below(mask, "nested", 10, 10, typeof(Canvas));
        Coloured(nested, "image", -100, -50, 50, 50, new Colour(1, 0, 0));
        Assert.Equal(Empty, Draw()(65, 45));
        // A canvas with its own sorting is no longer cut by the masks above it.
        UiWorld.Get<Canvas>(nested).OverrideSorting = true;
        Assert.Equal(new Colour32(255, 0, 0), Draw()(65, 45));
        // Goes through being disabled and activated again in an order where the canvas joins last,
        // to see that the old clipping is not picked up on the way.
        UiWorld.Get<Canvas>(nested).Enabled = false;
        nested.SceneObject.SetActive(false);
        nested.SceneObject.SetActive(true);
        Draw();
        UiWorld.Get<Canvas>(nested).Enabled = true;
        Assert.Equal(new Colour32(255, 0, 0), Draw()(65, 45));
        UiWorld.Get<Canvas>(nested).OverrideSorting = false;
        Assert.Equal(Empty, Draw()(65, 45));
        UiWorld.Get<RectMask2D>(mask).Enabled = false;
        Assert.Equal(new Colour32(255, 0, 0), Draw()(65, 45));
    });

    /// <summary>
    /// Both ways to show a texture are covered, a sprite and a raw image. After the texture is gone
    /// they must draw nothing, not white.
    /// </summary>
    [Fact]
    public void Unloaded_pictures_are_not_seen() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var texture = Plain(new Colour(0, 0, 1));
        Coloured(canvas, "image", 0, 0, 50, 50, Colour.White).Sprite = Sprite.Create(texture);
        var raw = UiWorld.Below(canvas, "raw", 50, 50, typeof(RawImage));
        UiWorld.Get<RawImage>(raw).Texture = texture;
        Assert.Equal((new Colour32(0, 0, 255), new Colour32(0, 0, 255)), (Draw()(25, 25), Draw()(160, 90)));
        EngineObject.DestroyNow(texture, true);
        Assert.Equal((Empty, Empty), (Draw()(25, 25), Draw()(160, 90)));
        // Makes the graphics build their data anew, now from a texture that no longer exists.
        foreach (var graphic in canvas.SceneObject.ComponentsBelow(typeof(Graphic)).Cast<Graphic>())
            graphic.MarkAllDirty();
        Assert.Equal((Empty, Empty), (Draw()(25, 25), Draw()(160, 90)));
    });

    [Fact]
    public void Groups_fade_and_canvases_hide_without_a_fill() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var panel = UiWorld.Below(canvas, "panel", 320, 180, typeof(Canvas), typeof(UiGroup));
        var box = Coloured(panel, "box", 0, 0, 100, 100, Colour.White);
        var nested = UiWorld.Below(panel, "nested", 320, 180, typeof(Canvas));
        // Its own sorting frees the canvas from the order of its parent, but not from the parent's
        // group or its being hidden.
        UiWorld.Get<Canvas>(nested).OverrideSorting = true;
        Coloured(nested, "other", 100, 0, 100, 100, Colour.White);
        Draw();
        // Taken after the first drawing. Fading, colouring and hiding have to work without filling
        // the drawing data again, so the count must be the same at the end.
        var fills = Runtime.Current.Canvases.Fills;
        UiWorld.Get<UiGroup>(panel).Alpha = 0.5f;
        var picture = Draw();
        // White at half strength over black is about 127.5, and the range allows for rounding.
        Assert.InRange(picture(50, 50).R, 126, 129);
        Assert.InRange(picture(150, 50).R, 126, 129);
        box.FadeColour(new Colour(1, 0, 0), 0, true, false);
        picture = Draw();
        Assert.Equal(0, picture(50, 50).G);
        UiWorld.Get<Canvas>(panel).Enabled = false;
        picture = Draw();
        Assert.Equal((Empty, Empty), (picture(50, 50), picture(150, 50)));
        Assert.Equal(fills, Runtime.Current.Canvases.Fills);
    });

    [Fact]
    public void Panels_and_models_share_one_order_and_cameras_see_their_layers() => engine.Run(() =>
    {
        SortingLayers.SetNames("Panels");
        var canvas = Screen(320, 180);
        var camera = FlatCamera();
        (canvas.RenderMode, canvas.Camera, canvas.PlaneDistance) = (CanvasRenderMode.BeforeCamera, camera, 10);
        var front = Panel(canvas, new Colour(0, 1, 0), 20);
        var back = Panel(canvas, new Colour(1, 0, 0), 0);
        // The quad stands at depth 9, before the canvas plane at 10, yet its sorting order of 10
        // puts it between the panels at 0 and 20. Order decides before depth.
        var quad = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        (quad.Transform.Position, quad.Transform.LocalScale) = (new Vector3(0, 0, 9), new Vector3(4));
        var renderer = (MeshRenderer)quad.FindComponent(typeof(MeshRenderer))!;
        renderer.SharedMaterial = new Material(Canvas.DefaultMaterial()) { Colour = new Colour(0, 0, 1) };
        (renderer.SortingLayerName, renderer.SortingOrder) = ("Panels", 10);
        Assert.Equal(new Colour32(0, 255, 0), Draw()(160, 90));
        // Now below the 10 of the quad, which therefore covers the panel.
        front.SortingOrder = 5;
        Assert.Equal(new Colour32(0, 0, 255), Draw()(160, 90));
        quad.SetActive(false);
        front.SceneObject.Layer = 7;
        // Leaves out layer 7 alone, so the front panel vanishes and the back one is seen. The mask
        // after it does the opposite.
        camera.CullingMask = ~(1 << 7);
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
        camera.CullingMask = 1 << 7;
        Assert.Equal(new Colour32(0, 255, 0), Draw()(160, 90));
        Assert.True(back != null);

        // A canvas that sorts with its parent is seen by its own layer too.
        front.OverrideSorting = false;
        Assert.Equal(new Colour32(0, 255, 0), Draw()(160, 90));
    });

    /// <summary>
    /// With equal layers and orders the place among the siblings decides, and a move in the tree
    /// must change the picture in both modes.
    /// </summary>
    [Theory]
    [InlineData(CanvasRenderMode.OverScreen)]
    [InlineData(CanvasRenderMode.BeforeCamera)]
    public void Canvases_that_sort_alike_lie_as_in_the_tree(CanvasRenderMode mode) => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        (canvas.Camera, canvas.PlaneDistance, canvas.RenderMode) = (FlatCamera(), 10, mode);
        var first = Panel(canvas, new Colour(1, 0, 0), 5);
        Panel(canvas, new Colour(0, 1, 0), 5);
        Assert.Equal(new Colour32(0, 255, 0), Draw()(160, 90));
        first.Transform.MoveToLastSibling();
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
    });

    /// <summary>
    /// Compares two answers to one question, what lies in front: the colour on the screen and the
    /// first hit of the pointer. Every image has its own colour, so the pixel names its canvas. The
    /// random numbers have a fixed seed, so a failing round can be repeated.
    /// </summary>
    [Fact]
    public void The_pointer_hits_what_is_seen_in_front_whatever_canvases_hold_it() => engine.Run(() =>
    {
        var random = new Random(3);
        var camera = FlatCamera();
        var events = (EventSystem)new SceneObject("events").AddComponent(typeof(EventSystem));
        var canvases = new List<Canvas>();
        for (var i = 0; i < 8; i++)
        {
            // The first four are roots, and each of the last four starts inside one of them.
            var canvas = i < 4
                ? Screen(320, 180)
                : UiWorld.Get<Canvas>(UiWorld.Below(canvases[i % 4], "inner", typeof(Canvas)));
            (canvas.Camera, canvas.RenderMode) = (camera, CanvasRenderMode.BeforeCamera);
            canvas.SceneObject.AddComponent(typeof(CanvasRaycaster));
            Coloured(canvas, "image", 0, 0, 320, 180, new Colour(i / 8f, 1, 0));
            canvases.Add(canvas);
        }

        for (var round = 0; round < 40; round++)
        {
            var canvas = canvases[random.Next(canvases.Count)];
            (canvas.PlaneDistance, canvas.SortingOrder) = (random.Next(5, 9), random.Next(2));
            canvas.OverrideSorting = random.Next(2) == 0;
            canvas.SceneObject.SetActive(random.Next(4) > 0);
            // Only an inner canvas is moved to another root; the roots stay where they are, so no
            // canvas can end up below itself.
            if (!canvas.IsRoot)
                canvas.Transform.SetParent(canvases[random.Next(4)].Transform, false);
            var seen = Draw()(160, 90);
            var hits = new List<UiRaycastHit>();
            events.RayCastAll(new PointerEvent(events) { Position = new Vector2(160, 90) }, hits);
            // With nothing hit the screen has to be empty as well, which happens when the canvases
            // there are inactive.
            Assert.Equal(seen, hits.Count == 0 ? Empty : UiWorld.Get<Image>(hits[0].SceneObject!.Transform).Colour);
        }
    });

    [Fact]
    public void A_canvas_that_sorts_with_its_parent_again_leaves_nothing_behind() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var panel = Panel(canvas, new Colour(1, 0, 0), 5);
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
        panel.OverrideSorting = false;
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
        // If the canvas were still drawn from its former place in the order, the red would remain
        // after its image is off.
        UiWorld.Get<Image>(panel).Enabled = false;
        Assert.Equal(Empty, Draw()(160, 90));
    });

    /// <summary>
    /// The camera is set from the start but matters only in the mode that uses it. A culling mask
    /// of 0 then hides the panel, which proves that the nested canvas went along with its root.
    /// </summary>
    [Fact]
    public void Nested_canvases_follow_their_root_to_a_camera_and_back() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var camera = canvas.Camera = FlatCamera();
        canvas.PlaneDistance = 10;
        Panel(canvas, new Colour(1, 0, 0), 5);
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
        canvas.RenderMode = CanvasRenderMode.BeforeCamera;
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
        camera.CullingMask = 0;
        Assert.NotEqual(new Colour32(255, 0, 0), Draw()(160, 90));
        // Without its camera the root is drawn over the screen again, where no culling mask
        // applies.
        EngineObject.DestroyNow(camera.SceneObject);
        Assert.Equal(new Colour32(255, 0, 0), Draw()(160, 90));
    });

    /// <summary>
    /// Encodes the whole screen, so that two drawings can be compared in every pixel and not just
    /// at chosen places.
    /// </summary>
    static byte[] Picture()
    {
        Runtime.Current.Step();
        return PictureFile.EncodePng(Runtime.Current.Rendering.ReadScreen());
    }

    static Colour32 Empty => new(0, 0, 0);

    /// <summary>
    /// Gives a texture of 4 by 4 pixels in one colour, so it does not matter which of them is
    /// sampled. Apply must follow SetPixels for the pixels to take effect.
    /// </summary>
    static Texture2D Plain(Colour colour)
    {
        var texture = new Texture2D(4, 4, TextureFormat.Rgba32, false);
        texture.SetPixels(Enumerable.Repeat(colour, 16).ToArray());
        texture.Apply();
        return texture;
    }

    static Camera FlatCamera()
    {
        var camera = (Camera)new SceneObject("camera").AddComponent(typeof(Camera));
        (camera.Orthographic, camera.OrthographicSize) = (true, 3.6f);
        return camera;
    }

    /// <summary>
    /// A panel lies at the centre and sorts by itself, so its order decides what the centre pixel
    /// shows and not its place in the tree, unless orders are equal.
    /// </summary>
    static Canvas Panel(Canvas parent, Colour colour, int order)
    {
        var rect = UiWorld.Below(parent, "panel", 100, 100, typeof(Image), typeof(Canvas));
        UiWorld.Get<Image>(rect).Colour = colour;
        var canvas = UiWorld.Get<Canvas>(rect);
        (canvas.OverrideSorting, canvas.SortingLayerName, canvas.SortingOrder) = (true, "Panels", order);
        return canvas;
    }

    /// <summary>
    /// Sets the size of the screen as well, so that units of the canvas and pixels are the same in
    /// the tests.
    /// </summary>
    static Canvas Screen(int width, int height)
    {
        Runtime.Current.Rendering.ScreenSize = (width, height);
        var canvas = (Canvas)new SceneObject("Canvas").AddComponent(typeof(Canvas));
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        return canvas;
    }

    /// <summary>
    /// The insets are measured from the left and bottom edges of the parent, not of the screen, and
    /// may be negative to reach beyond it.
    /// </summary>
    static Image Coloured(Component parent, string name, float x, float y, float width, float height, Colour colour)
    {
        var rect = UiWorld.Below(parent, name, typeof(Image));
        rect.SetInset(UiEdge.Left, x, width);
        rect.SetInset(UiEdge.Bottom, y, height);
        var image = UiWorld.Get<Image>(rect);
        image.Colour = colour;
        return image;
    }

    /// <summary>
    /// Steps the engine once with each call, so two calls in one assertion look at two successive
    /// frames. The returned function reads pixels from the picture taken here.
    /// </summary>
    static Func<int, int, Colour32> Draw()
    {
        Runtime.Current.Step();
        var picture = Runtime.Current.Rendering.ReadScreen();
        return (x, y) => picture[x, y];
    }
}
