/*
 * Builds small scenes below the `Root` canvas and checks what canvases make of them: scale and
 * size, glyph quads, parenting, mesh channels and effects. Changes to components are mostly
 * gathered until `Canvas.UpdateAll` runs, so the tests change something, call it, and then read
 * either a graphic's own `CanvasRenderer.Mesh` or the combined `Root.Mesh.Stream`. Properties such
 * as `RootCanvas`, `Canvas` or `ScaleFactor` are also read without an update where they must
 * answer at once.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CanvasTests : UiWorld
{
    /// <summary>
    /// Expand takes the smaller of the two ratios to 1280 x 720, so the canvas never gets smaller
    /// than the reference. For 2400 x 1080 these are 1.875 and 1.5: scale 1.5, canvas 1600 x 720.
    /// For 1024 x 768 they are 0.8 and 1.07: scale 0.8, canvas 1280 x 960.
    /// </summary>
    [Theory]
    [InlineData(2400, 1080, 1.5f, 1600, 720)]
    [InlineData(1024, 768, 0.8f, 1280, 960)]
    public void The_canvas_expands_with_the_window(
        int width, int height, float scale, float canvasWidth, float canvasHeight)
    {
        var scaler = (CanvasScaler)Root.SceneObject.AddComponent(typeof(CanvasScaler));
        scaler.ReferenceResolution = new Vector2(1280, 720);
        (scaler.ScaleMode, scaler.MatchMode) = (CanvasScaleMode.WithScreenSize, ScreenMatchMode.Expand);
        var seen = Vector2.Zero;
        void Look() => seen = ((UiRect)Root.Transform).Rect.Size;
        // Reads the size inside the event, because listeners must already see the new size and not
        // that of the last frame. The event is static, so the handler has to be taken off again.
        Canvas.WillRender += Look;
        Runtime.Current.Rendering.ScreenSize = (width, height);
        Canvas.UpdateAll();
        Canvas.WillRender -= Look;
        Assert.Equal(scale, Root.ScaleFactor, 0.001f);
        Assert.Equal(new Vector2(canvasWidth, canvasHeight), seen);

        var camera = (Camera)new SceneObject("camera").AddComponent(typeof(Camera));
        (camera.Orthographic, camera.OrthographicSize) = (true, 3.6f);
        camera.Transform.Position = new Vector3(1000, 1000, 0);
        (Root.RenderMode, Root.Camera, Root.PlaneDistance) = (CanvasRenderMode.BeforeCamera, camera, 10);
        Assert.Equal(new Vector3(1000, 1000, 10), Root.Transform.Position);
        // An orthographic size of 3.6 is half the height seen, so 7.2 world units are spread over
        // the canvas height: 0.01 per unit at 720.
        Assert.Equal(7.2f / canvasHeight, Root.Transform.LocalScale.X, 1e-6f);
        ((UiRect)Root.Transform).Pivot = Vector2.Zero;
        Canvas.UpdateAll();
        // With the pivot in the lower left corner the position is that corner, half the view
        // height below the camera.
        Assert.Equal(1000 - 3.6f, Root.Transform.Position.Y, 1e-3f);
    }

    [Fact]
    public void A_screen_with_more_characters_than_any_picture_holds_shows_all_of_them()
    {
        const int size = 250;
        var font = Font.CreateDynamic("WenQuanYi Micro Hei", size)!;
        // Ten labels of 40 successive characters make 400 different glyphs, each about 250 pixels
        // in size.
        for (var first = 0x4f60; first < 0x50f0; first += 40)
        {
            var label = Get<TextLabel>(Below(Root, "text", 11_000, 300, typeof(TextLabel)));
            (label.Font, label.FontSize) = (font, size);
            label.Text = string.Concat(Enumerable.Range(first, 40).Select(static sign => (char)sign));
        }

        Canvas.UpdateAll();
        var places = new HashSet<Vector2>();
        foreach (var label in Root.SceneObject.ComponentsBelow<TextLabel>())
            for (var i = 0; i < label.Text.Length; i++)
            {
                // Each character has four vertices, of which the fourth is the lower left corner.
                // Its coordinates must still match the font's after all labels are filled; a glyph
                // moved later would leave old coordinates in an earlier mesh.
                var (lowerLeft, glyph) = (label.CanvasRenderer.Mesh[i * 4 + 3].Uv0, font.Draw(label.Text[i], size, FontStyle.Normal));
                Assert.Equal(glyph.UvMin, new Vector2(lowerLeft.X, lowerLeft.Y));
                // `Add` returns false for a place already taken, so this fails when two characters
                // share one.
                Assert.True(places.Add(glyph.UvMin));
                Assert.InRange(glyph.Width, size * 0.2f, size * 1.1f);
            }
    }

    [Fact]
    public void A_scaler_that_was_there_first_scales_its_canvas()
    {
        // The scaler comes before the canvas here, so its factor has to be picked up when the
        // canvas is added, without `UpdateAll`. At factor 2 the canvas measures 640 x 360.
        var target = new SceneObject("early", typeof(CanvasScaler));
        ((CanvasScaler)target.FindComponent(typeof(CanvasScaler))!).ScaleFactor = 2;
        var canvas = (Canvas)target.AddComponent(typeof(Canvas));
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        Assert.Equal((2, new Vector2(640, 360)), (canvas.ScaleFactor, ((UiRect)canvas.Transform).Rect.Size));
    }

    [Fact]
    public void A_canvas_that_is_added_before_its_object_has_a_parent_leaves_the_rectangle_alone()
    {
        // Stretched over its parent and 20 smaller in both directions. While it has no parent the
        // canvas is a root, but it must not write a root's size into these values: they give 1260
        // x 700 once the view lies below the 1280 x 720 root.
        var view = (UiRect)new SceneObject("view", typeof(UiRect)).Transform;
        (view.AnchorMin, view.AnchorMax, view.SizeDelta) = (Vector2.Zero, Vector2.One, new Vector2(-20));
        var canvas = (Canvas)view.SceneObject.AddComponent(typeof(Canvas));
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, 411);
        Assert.True(canvas.IsRoot);
        view.SetParent(Root.Transform, false);
        Assert.False(canvas.IsRoot);
        Assert.Same(Root, canvas.RootCanvas);
        // Overriding the sorting makes the nested canvas its own sorter, though its root is now
        // another.
        Assert.Equal((canvas, 411), (canvas.Sorter, canvas.SortingOrder));
        Assert.Equal(new Vector2(1260, 700), view.Rect.Size);
        Assert.Equal(CanvasRenderMode.OverScreen, canvas.RenderMode);
    }

    [Fact]
    public void Objects_without_a_rectangle_carry_what_lies_below_them()
    {
        var other = (Canvas)new SceneObject("other").AddComponent(typeof(Canvas));
        // Both get a plain transform instead of a `UiRect`, so the image's position and canvas
        // must be found through two levels without a rectangle.
        var (holder, inner) = (new SceneObject("holder").Transform, new SceneObject("inner").Transform);
        holder.SetParent(Root.Transform, false);
        inner.SetParent(holder, false);
        var image = Below(inner, "image", 10, 10, typeof(Image));
        Canvas.UpdateAll();
        // A 10 x 10 image around its centre starts at -5, -5; moving the holder by 50 shifts that
        // to 45.
        Assert.Equal(new Vector3(-5, -5, 0), Root.Mesh.Stream[0].Position);
        holder.LocalPosition = new Vector3(50, 0, 0);
        Canvas.UpdateAll();
        Assert.Equal(new Vector3(45, -5, 0), Root.Mesh.Stream[0].Position);
        holder.SetParent(other.Transform, false);
        // The new canvas must be known right after the move, with no update in between.
        Assert.Same(other, image.Canvas);
    }

    [Fact]
    public void One_graphic_can_take_the_place_of_another_within_a_frame()
    {
        var rect = Below(Root, "part", typeof(Image));
        // Destroys at once, so the object is free for another graphic before the canvas has
        // updated. Depth 0 and a single entry in the hit list show that the image left no place
        // behind.
        EngineObject.DestroyNow(rect.SceneObject.FindComponent(typeof(Image)));
        var label = (TextLabel)rect.SceneObject.AddComponent(typeof(TextLabel));
        (label.Font, label.Text) = (new Font(), "x");
        Canvas.UpdateAll();
        Assert.Equal(4, label.CanvasRenderer.Mesh.VertexCount);
        Assert.Equal(0, label.Depth);
        Assert.Single(Root.HitList);
    }

    [Fact]
    public void A_listener_that_fails_stops_no_change()
    {
        var label = Get<TextLabel>(Below(Root, "label", typeof(TextLabel)));
        Canvas.UpdateAll();
        // Announces the message before the listener that throws it is added. The changes to font
        // and text must still lead to the one quad for "x".
        EngineEar.Expect("wanted");
        label.AddVerticesListener(() => throw new InvalidOperationException("wanted"));
        label.Font = new Font();
        label.Text = "x";
        Canvas.UpdateAll();
        Assert.Equal(4, label.CanvasRenderer.Mesh.VertexCount);
    }

    [Fact]
    public void Labels_follow_a_font_that_becomes_another()
    {
        var label = Get<TextLabel>(Below(Root, "label", typeof(TextLabel)));
        var font = new Font();
        (label.Font, label.Text) = (font, "x");
        Canvas.UpdateAll();
        // Only the font changes, and the label has to notice by itself. The glyph is now 5 wide
        // and 7 high; comparing the ratio of the sides leaves the font's scale out of it.
        font.Characters = [new CharacterInfo { Index = 'x', MaxX = 5, MaxY = 7 }];
        Canvas.UpdateAll();
        var (corner, opposite) = (label.CanvasRenderer.Mesh.Vertices[3].Position, label.CanvasRenderer.Mesh.Vertices[1].Position);
        Assert.Equal(5 / 7f, (opposite.X - corner.X) / (opposite.Y - corner.Y), 0.001f);
    }

    [Fact]
    public void Extra_channels_reach_the_mesh_only_while_they_are_on()
    {
        var image = Get<Image>(Below(Root, "part", typeof(Image), typeof(PositionAsUv1)));
        Canvas.UpdateAll();
        // The graphic's own mesh holds the extra coordinates in any case; the switch decides
        // whether they are copied to the root's mesh. The part is 100 x 100 around its centre,
        // hence -50.
        Assert.Equal(new Vector4(-50, -50, 0, 0), image.CanvasRenderer.Mesh[0].Uv1);
        Assert.Equal(Vector4.Zero, Root.Mesh.Stream[0].Uv1);
        Root.ExtraChannels = CanvasChannels.Uv1;
        Canvas.UpdateAll();
        Assert.Equal(new Vector4(-50, -50, 0, 0), Root.Mesh.Stream[0].Uv1);

        // The nearest canvas decides, also when its graphics lie in the root's mesh.
        var nested = (Canvas)image.SceneObject.AddComponent(typeof(Canvas));
        Canvas.UpdateAll();
        Assert.Equal(Vector4.Zero, Root.Mesh.Stream[0].Uv1);
        nested.ExtraChannels = CanvasChannels.Uv1;
        Canvas.UpdateAll();
        Assert.Equal(new Vector4(-50, -50, 0, 0), Root.Mesh.Stream[0].Uv1);
    }

    [Fact]
    public void Effects_copy_the_mesh_behind_it()
    {
        var image = Get<Image>(Below(Root, "part", 10, 10, typeof(Image), typeof(Shadow), typeof(Outline)));
        var shadow = Get<Shadow>(image);
        shadow.EffectDistance = new Vector2(700, -800);
        // The distance is limited to 600 in both directions, with its sign kept.
        Assert.Equal(new Vector2(600, -600), shadow.EffectDistance);
        shadow.EffectColour = new Colour(1, 0, 0, 0.5f);
        image.Colour = new Colour(1, 1, 1, 0.5f);
        Get<Outline>(image).Enabled = false;
        Canvas.UpdateAll();
        var renderer = image.CanvasRenderer;
        Assert.Equal(8, renderer.Mesh.VertexCount);
        // Triangles are drawn in index order, so the shadow's must come first to lie behind. Its
        // corner is -5 + 600 and -5 - 600, and its alpha 0.5 x 0.5 of 255, rounded to 64. Index 6
        // begins the second quad, the image itself.
        var first = renderer.Mesh[renderer.Mesh.Indices[0]];
        Assert.Equal((new Vector3(595, -605, 0), new Colour32(255, 0, 0, 64)), (first.Position, first.Colour));
        Assert.Equal(new Vector3(-5, -5, 0), renderer.Mesh[renderer.Mesh.Indices[6]].Position);
        Get<Outline>(image).Enabled = true;
        Canvas.UpdateAll();
        // The outline adds four copies to the eight vertices that the shadow leaves: 8 x 5 = 40.
        Assert.Equal(40, renderer.Mesh.VertexCount);

        var mesh = new Mesh { Vertices = [default, Vector3.UnitY, Vector3.UnitX], Triangles = [0, 1, 2] };
        shadow.ModifyMesh(mesh);
        Assert.Equal((6, 6), (mesh.VertexCount, mesh.IndexCount));
        shadow.Enabled = false;
        // The cast picks the overload for a stream. A disabled effect must return before it
        // touches its argument, so null does no harm.
        shadow.ModifyMesh((VertexStream)null!);
    }
}
