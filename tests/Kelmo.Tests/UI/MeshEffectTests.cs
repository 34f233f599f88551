/*
 * Checks the components that change the mesh of a picture or text: mirrors, flips, gradients,
 * spacing, bold, outlines and the clipper. They are put on one target object of 100 x 60 units,
 * whose middle is the origin, so its edges lie at -50, 50, -30 and 30. Mesh rebuilds the target's
 * graphic at once and returns a copy of its corners, so a test can take one before a change and
 * compare it with one after. Corners reduces this to the distinct coordinates along each axis.
 * Outline tests also need Step, because an outline does not take hold at once.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;
using UILib;

namespace Kelmo.Tests;

public sealed class MeshEffectTests : PanelWorld
{
    readonly SceneObject target = new("target", typeof(UiRect));

    public MeshEffectTests()
    {
        // The layer gives the target a canvas, without which there would be no mesh to read. With
        // false the target keeps its local values, so it lies in the middle of the layer.
        target.Transform.SetParent(UIRoot.Current.GetLayerObject(4)!.Transform, false);
        ((UiRect)target.Transform).SizeDelta = new Vector2(100, 60);
        // The outline looks for its shader by this name, so one has to be registered. What it
        // draws is of no matter here, only its two properties are.
        ShaderRegistry.Current.RegisterShader(Shader.Read("""
            [shader UI/Text Outline]
            _OutlineColor = colour 1 1 1 1
            _OutlineWidth = number 0.5
            [pass 0 main]
            [vertex]
            void main() { gl_Position = vec4(0); }
            [fragment]
            void main() { oColour = vec4(1); }
            """, "test"));
    }

    public override void Dispose()
    {
        EngineObject.Destroy(target);
        base.Dispose();
    }

    /// <summary>Where the mesh of an image of 100 x 60 units has corners, along x and along y.</summary>
    [Theory]
    [InlineData(0, "-50 0 50", "-30 30")]
    [InlineData(1, "-50 50", "-30 0 30")]
    [InlineData(2, "-50 0 50", "-30 0 30")]
    [InlineData(7, "-50 50", "-30 30")]
    public void A_mirrored_picture_takes_the_room_of_one(int direction, string alongX, string alongY)
    {
        // A zero in the result is the line along which the picture is mirrored: 0 mirrors along x,
        // 1 along y, 2 along both. The value 7 is no direction and leaves the four plain corners.
        var image = target.AddComponent<UILib.Image>();
        var plain = target.AddComponent<ImageMirror>();
        plain.direction = (ImageMirror.MirrorDirection)direction;
        Assert.Equal((alongX, alongY), Corners());
        image.Kind = ImageKind.Sliced;
        Assert.Equal((alongX, alongY), Corners());
        // The first mirror has to go at once, or the second would work on a mesh that is already
        // mirrored.
        EngineObject.DestroyNow(plain);
        target.AddComponent<GraphicMirrorEffect>().mirrorType = (GraphicMirrorEffect.MirrorType)direction;
        Assert.Equal((alongX, alongY), Corners());

        // Left and bottom edge of 20 stay, what lies behind them is halved.
        (image.Sprite, image.Kind) = (Bordered(20), ImageKind.Sliced);
        var (x, _) = Corners();
        // Measured from the left, a sliced picture has corners at 0, 20, 80 and 100. The first two
        // stay, 80 becomes 40 and 100 becomes 50, which gives -50, -30, -10 and 0. The mirrored
        // half adds 10, 30 and 50. A direction that leaves x alone keeps the four corners of the
        // sliced picture.
        Assert.Equal(direction is 0 or 2 ? "-50 -30 -10 0 10 30 50" : "-50 -30 30 50", x);
        image.Kind = ImageKind.Tiled;
        // A tiled picture has no corner on the middle line, whatever the direction.
        Assert.DoesNotContain(" 0 ", Corners().X);
    }

    [Fact]
    public void The_native_size_is_that_of_the_whole_picture()
    {
        target.AddComponent<UILib.Image>().Sprite = Bordered(0);
        // No direction is set, and the default one doubles the width: 64 * 2 = 128. Below, a
        // quarter doubles both sides. Its 128 is again twice the sprite, not twice the size set
        // here.
        target.AddComponent<ImageMirror>().SetNativeSize();
        var rect = (UiRect)target.Transform;
        Assert.Equal(new Vector2(128, 64), rect.SizeDelta);
        var mirror = target.AddComponent<GraphicMirrorEffect>();
        mirror.mirrorType = GraphicMirrorEffect.MirrorType.Quarter;
        mirror.SetNativeSize();
        Assert.Equal(new Vector2(128, 128), rect.SizeDelta);
    }

    [Fact]
    public void Flipping_turns_the_picture_and_not_its_place()
    {
        target.AddComponent<UILib.Image>();
        var flip = target.AddComponent<GraphicFlipEffect>();
        flip.type = GraphicFlipEffect.FlipDirection.HorizontalAndVertical;
        // The first corner is the lower left one when nothing is flipped. Flipped both ways it
        // lies at the upper right, while the outer edges stay where they were.
        Assert.Equal(new Vector3(50, 30, 0), Mesh()[0].Position);
        Assert.Equal(("-50 50", "-30 30"), Corners());
        flip.type = GraphicFlipEffect.FlipDirection.None;
        Assert.Equal(new Vector3(-50, -30, 0), Mesh()[0].Position);
    }

    /// <summary>
    /// The numbers are red at the lower left, upper left, upper right and lower right corner. White
    /// starts at the top or at the left. An adjustment of 30 is half of the height of 60, so the
    /// top has only half of the white left, 128, and the bottom stays at 0. With 500 the whole
    /// picture is past the end.
    /// </summary>
    [Theory]
    [InlineData(GraphicColorGradientEffect.GradientDirection.Vertical, 0, 0, 255, 255, 0)]
    [InlineData(GraphicColorGradientEffect.GradientDirection.Horizontal, 0, 255, 255, 0, 0)]
    [InlineData(GraphicColorGradientEffect.GradientDirection.Vertical, 30, 0, 128, 128, 0)]
    [InlineData(GraphicColorGradientEffect.GradientDirection.Horizontal, 500, 0, 0, 0, 0)]
    public void Colours_run_from_one_side_to_the_other(
        GraphicColorGradientEffect.GradientDirection direction, float adjust, byte lowerLeft, byte upperLeft,
        byte upperRight, byte lowerRight)
    {
        target.AddComponent<UILib.Image>();
        var gradient = target.AddComponent<GraphicColorGradientEffect>();
        (gradient.type, gradient.gradientAdjust) = (direction, adjust);
        (gradient.startColor, gradient.endColor) = (Colour.White, Colour.Black);
        Assert.Equal([lowerLeft, upperLeft, upperRight, lowerRight], Mesh().Select(static corner => corner.Colour.R));
    }

    [Fact]
    public void Characters_move_apart_in_each_line()
    {
        var text = Text("abc\ndef");
        var before = Mesh();
        target.AddComponent<TextSpaceEffect>().textSpace = 10;
        // There is one number for each character. The line break is the fourth and moves by 30
        // like any other, and counting begins anew after it.
        Assert.Equal([0, 10, 20, 30, 0, 10, 20], Moved());

        // Behind an effect that gives every triangle its own corners as well.
        EngineObject.DestroyNow(target.FindComponent<TextSpaceEffect>());
        // A width of 0 leaves the places alone, but the mesh now has six corners for each
        // character in place of four.
        target.AddComponent<TextOutline>().OutlineWidth = 0;
        Step();
        target.AddComponent<TextSpaceColorGradientEffect>().textSpace = 10;
        var corners = Mesh();
        Assert.Equal(7 * 6, corners.Length);
        // Corners 12 to 17 belong to the third character, which has moved by 20. All six are
        // measured from one old corner, so the width of the character comes on top, hence the wide
        // range.
        Assert.All(corners[12..18], corner => Assert.InRange(corner.Position.X - before[8].Position.X, 20, 60));
        Assert.Equal(new Colour32(255, 0, 0), corners[0].Colour);
        Assert.Equal(new Colour32(0, 0, 255), corners[2].Colour);
        Assert.Equal("abc\ndef", text.Text);

        // Every fourth corner stands for one character, as a plain text has four corners for each.
        IEnumerable<int> Moved() => Mesh().Zip(before).Where(static (_, i) => i % 4 == 0)
            .Select(static pair => (int)MathF.Round(pair.First.Position.X - pair.Second.Position.X));
    }

    [Fact]
    public void Lines_that_break_by_themselves_begin_where_they_did_and_tags_take_no_room()
    {
        // A width of 40 makes the text break before 'go' without a line break in the string.
        Text("on <b>it</b> go");
        ((UiRect)target.Transform).SizeDelta = new Vector2(40, 60);
        var before = Mesh();
        target.AddComponent<TextSpaceEffect>().textSpace = 10;
        var moved = Mesh().Zip(before, static (now, then) => MathF.Round(now.Position.X - then.Position.X));
        // The characters of a tag still have corners in the mesh but add no space. 'i' stays at 30
        // after '<b>', 't' gets 40, and what follows has 50. In the second line 'g' starts at 0
        // again.
        Assert.Equal([0, 10, 20, 30, 30, 30, 30, 40, 50, 50, 50, 50, 50, 0, 10], moved.Where(static (_, i) => i % 4 == 0));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(2, 4)]
    [InlineData(40, 4096)]
    public void A_heavy_text_lies_on_copies_of_itself(int strength, int copies)
    {
        // Strength 2 gives 4 copies, one doubling for each unit, and 40 stops at 4096, which is
        // twelve doublings.
        Text("ab").Colour = new Colour(1, 0, 0, 0.5f);
        var bold = target.AddComponent<TextBoldEffect>();
        (bold.Strength, bold.Alpha) = (strength, 8);
        var mesh = Mesh();
        Assert.Equal(copies * 2 * 4, mesh.Length);
        // The text itself comes last and so lies on top, with its own alpha of 0.5. The copies
        // beneath it are opaque.
        Assert.Equal(128, mesh[^1].Colour.A);
        Assert.Equal(copies > 1 ? 255 : 128, mesh[0].Colour.A);
    }

    /// <summary>Each copies what those before it have added.</summary>
    [Theory]
    [InlineData(typeof(UILib.Outline))]
    [InlineData(typeof(UILib.Shadow))]
    [InlineData(typeof(ImageMirror))]
    [InlineData(typeof(GraphicMirrorEffect))]
    public void Effects_that_would_fill_the_memory_are_left_out(Type effect)
    {
        target.AddComponent<UILib.Image>();
        // An image starts with four corners. Twenty doublings would make more than four million of
        // them.
        for (var i = 0; i < 20; i++)
            target.AddComponent(effect);
        // Earlier reports are dropped, so that the count below belongs to this one rebuild.
        EngineEar.Forget();
        Assert.InRange(Mesh().Length, 15_000, 65_000);
        var reported = EngineEar.Lines.Count;
        Mesh();
        Assert.InRange(reported, 1, 20);
        // A second rebuild leaves the same effects out but reports nothing new, or the log would
        // grow with each change.
        Assert.Equal(reported, EngineEar.Lines.Count);
    }

    [Theory]
    [InlineData("text:AddComponent(UILib.TextSpaceEffect.BoundType()).textSpace = 1 / 0")]
    [InlineData("text:AddComponent(UI.TextOutline.BoundType()).OutlineWidth = 0 / 0")]
    [InlineData("text:AddComponent(UILib.Shadow.BoundType()).EffectDistance = Vector2.New(0, 0 / 0)")]
    [InlineData("text:FindComponent('UILib.Text').LineSpacing = 0 / 0")]
    [InlineData("text:FindComponent('UILib.Text').LineSpacing = 1 / 0")]
    [InlineData("text.Transform.SizeDelta = Vector2.New(1 / 0, 40)")]
    public void A_number_that_is_none_costs_one_text_and_not_the_layer(string script)
    {
        Text("ab\ncd");
        target.AddComponent<UILib.ContentSizeFitter>().VerticalFit = FitMode.Preferred;
        // The group lays out the text and a neighbour on one canvas, so a number that is not
        // finite could reach the neighbour through the layout as well as through the shared mesh.
        var group = new SceneObject("group", typeof(UiRect), typeof(UILib.VerticalLayoutGroup));
        group.Transform.SetParent(target.Transform.Parent!, false);
        target.Transform.SetParent(group.Transform, false);
        var next = new SceneObject("next", typeof(UILib.ColorGraphic));
        next.Transform.SetParent(group.Transform, false);
        Run("function change(text) " + script + " end");
        using var change = Get<LuaFunctionRef>("change");
        change.Call(target);
        Step(2);
        var canvas = next.FindComponent<UILib.ColorGraphic>()!.Canvas!;
        // One corner at infinity or NaN would spoil the bounds of the whole canvas, so finite
        // bounds show that none got in.
        Assert.InRange(canvas.Mesh.Bounds.Size.Length(), 1, 10_000);
        Assert.Contains(canvas.Mesh.Pieces, piece => piece.Renderer.SceneObject == next);
        EngineObject.DestroyNow(group);
    }

    [Fact]
    public void A_long_text_stays_when_its_outline_is_left_out()
    {
        // 20,000 characters have 80,000 corners. The exact number shows that the text is whole and
        // that the outline added no copies.
        Text(new string('a', 20_000));
        target.AddComponent<Kelmo.Engine.Outline>();
        Assert.Equal(80_000, Mesh().Length);
    }

    [Fact]
    public void An_outline_has_room_around_each_character()
    {
        var stream = new VertexStream();
        // The quad is 10 units wide and covers 0.2 of the texture, so one unit is 0.02. A width of
        // 0.5 moves each edge out by 0.5 and its texture place by 0.01, from 0.2 to 0.19 and from
        // 0.4 to 0.41.
        stream.AddQuad(new Vector2(10, 20), new Vector2(20, 30), Colour.White, new Vector2(0.2f), new Vector2(0.4f));
        var corners = new List<UiVertex>();
        stream.CopyTriangles(corners);
        // The seventh corner makes no whole triangle and has to stay untouched.
        corners.Add(corners[0]);
        TextOutline.Expand(corners, 0.5f);
        Assert.Equal(new Vector3(9.5f, 19.5f, 0), corners[0].Position);
        Assert.Equal(new Vector3(20.5f, 30.5f, 0), corners[2].Position);
        Assert.Equal(0.19f, corners[0].Uv0.X, 1e-5f);
        Assert.Equal(0.41f, corners[2].Uv0.Y, 1e-5f);
        // Uv1 and Uv2 hold the lower and upper end of the character's own part of the texture, as
        // it was before the widening.
        Assert.All(corners[..6], static corner => Assert.Equal((0.2f, 0.4f), (corner.Uv1.X, corner.Uv2.Y)));
        Assert.Equal(new Vector3(10, 20, 0), corners[6].Position);

        // All three corners lie on one point. Such a triangle has no extent to scale its texture
        // places by, and it must stay where it is.
        corners = [new UiVertex(), new UiVertex(), new UiVertex()];
        TextOutline.Expand(corners, 0.5f);
        Assert.All(corners, static corner => Assert.Equal(default, corner.Position));
    }

    [Fact]
    public void An_outline_has_a_material_of_its_own_and_takes_it_along()
    {
        var text = Text("a");
        var outline = target.AddComponent<TextOutline>();
        outline.OutlineColor = new Colour(1, 0, 0);
        Step();
        var material = text.Material!;
        Assert.Equal("UI/Text Outline", material.Shader!.Name);
        // The canvas passes on the extra coordinates only through these channels, and the outline
        // stores its limits in them.
        Assert.Equal(CanvasChannels.Uv1 | CanvasChannels.Uv2, text.Canvas!.ExtraChannels);
        outline.SetAlpha(0.5f);
        Assert.Equal(new Colour(1, 0, 0, 0.5f), material.GetColour("_OutlineColor"));
        // The outline owns its material: destroying the outline destroys it too and gives the text
        // another.
        EngineObject.DestroyNow(outline);
        Assert.NotEqual(material, text.Material);
        Assert.True(material == null);
    }

    /// <summary>Whatever the effects are told in the meantime, and whoever comes first.</summary>
    [Theory]
    [InlineData("PostUIGrayMaterial")]
    [InlineData("PostUIFrostedGlassMaterial")]
    public void Another_effect_takes_the_place_of_an_outline_and_gives_it_back(string effect)
    {
        Text("ab");
        var plain = Mesh();
        target.AddComponent<TextOutline>();
        // Nothing is outlined before the first step, so the plain mesh is still there.
        Assert.Equal(plain, Mesh());
        Run($"function add(object) effect = object:AddComponent(UI.{effect}.BoundType()) end");
        using var add = Get<LuaFunctionRef>("add");
        add.Call(target);
        Step();
        var outlined = Mesh();
        // The other effect is present but not switched on, so the outline shows: the first corner
        // has moved out by half a unit.
        Assert.Equal(0.5f, plain[0].Position.X - outlined[0].Position.X, 0.01f);
        Run("effect:SetEnabled(true)");
        Assert.NotEqual(outlined, Mesh());
        var changed = Mesh();
        target.SetActive(false);
        // The effect is switched off while its object is hidden. The change must still count when
        // the object is shown again.
        Run("effect:SetEnabled(false)");
        target.SetActive(true);
        Assert.Equal(outlined, Mesh());
        // Switching on twice must not count twice, since a single destruction below has to bring
        // the outline back.
        Run("effect:SetEnabled(true) effect:SetEnabled(true)");
        Assert.Equal(changed, Mesh());
        Run("Engine.EngineObject.DestroyNow(effect)");
        Assert.Equal(outlined, Mesh());
    }

    [Fact]
    public void A_clipper_counts_in_the_space_of_the_canvas()
    {
        var below = new SceneObject("below", typeof(UILib.Image));
        below.Transform.SetParent(target.Transform, false);
        var window = (UiRect)new SceneObject("window", typeof(UiRect)).Transform;
        // The window hangs below the clipped image, and both parents are centred. Its middle at
        // 40, 30 and its size of 20 x 10 therefore give 40 - 10 = 30 to 50 along x and 30 - 5 = 25
        // to 35 along y.
        window.SetParent(below.Transform, false);
        (window.SizeDelta, window.AnchoredPosition) = (new Vector2(20, 10), new Vector2(40, 30));
        target.AddComponent<UIClipper>().ClipTo(window);
        var clip = below.FindComponent<UILib.Image>()!.CanvasRenderer.ClipArea;
        Assert.Equal((30f, 25f, 50f, 35f), (Rounded(clip.X), Rounded(clip.Y), Rounded(clip.MaxX), Rounded(clip.MaxY)));
        Assert.Throws<ArgumentNullException>(() => target.FindComponent<UIClipper>()!.ClipTo(null));

        static float Rounded(float value) => MathF.Round(value, 1);
    }

    UILib.Text Text(string shown)
    {
        var text = target.AddComponent<UILib.Text>();
        (text.Font, text.Text) = (Manager.FindDefaultFont(), shown);
        return text;
    }

    CanvasVertex[] Mesh()
    {
        // Marking the graphic dirty forces a rebuild even if nothing has changed, and updating the
        // canvases does it without a step, so no time passes for other components. The corners are
        // copied, so later rebuilds do not alter what a test has kept.
        var graphic = target.FindComponent<Graphic>()!;
        graphic.MarkVerticesDirty();
        Canvas.UpdateAll();
        return graphic.CanvasRenderer.Mesh.Vertices.ToArray();
    }

    (string X, string Y) Corners()
    {
        var mesh = Mesh();
        return (Along(0), Along(1));

        // Axis 0 is x and 1 is y. Rounding first lets corners that differ by a tiny error count as
        // one.
        string Along(int axis) => string.Join(
            ' ', mesh.Select(corner => MathF.Round(corner.Position[axis])).Distinct().Order());
    }

    static Sprite Bordered(float border)
    {
        var texture = new Texture2D(64, 64, TextureFormat.Rgba32, false);
        // The border is equally wide on all four sides, and 0 makes a plain sprite.
        return Sprite.Create(texture, new Rect(0, 0, 64, 64), Vector2.Zero, border: new Vector4(border));
    }
}
