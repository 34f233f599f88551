/*
 * Tests the widgets of the UI library one at a time on a live canvas. Each test hangs its
 * components on a shared target object in layer 4, or on children made by Child, and Dispose
 * destroys the target with them. Clicks are tested by raycasts at screen points, where (640, 360)
 * is the centre of the target. Frames are stepped by hand wherever a widget does its work during
 * an update.
 */
using System.Numerics;
using Kelmo.Engine;
using UILib;

namespace Kelmo.Tests;

public sealed class UiLibraryTests : PanelWorld
{
    readonly SceneObject target = new("target");

    public UiLibraryTests()
    {
        target.Layer = GameDefines.Current.LayerUI4;
        target.Transform.SetParent(UIRoot.Current.GetLayerObject(4)!.Transform, false);
    }

    public override void Dispose()
    {
        EngineObject.Destroy(target);
        base.Dispose();
    }

    [Fact]
    public void An_image_goes_through_its_sprites()
    {
        var image = target.AddComponent<UILib.Image>();
        Assert.Null(image.CurrentSpriteName());
        Assert.Throws<NullReferenceException>(image.NextSprite);
        image.spriteList = ["a", "b", "c"];
        var shown = "";
        // The first name is b, the second entry, although no call of NextSprite has succeeded so
        // far. After c it starts over at a.
        for (var i = 0; i < 5; i++, image.NextSprite())
            shown += image.CurrentSpriteName();
        Assert.Equal("bcabc", shown);
    }

    [Fact]
    public void Pictures_without_a_source_are_not_seen_and_plain_colours_are()
    {
        Assert.Same(Texture2D.Black, target.AddComponent<UILib.Image>().MainTexture);
        Assert.Same(UILib.RawImage.DefaultTexture, Child<UILib.RawImage>().MainTexture);
        Assert.Same(Texture2D.White, Child<ColorGraphic>().MainTexture);
        target.FindComponent<UILib.Image>()!.UseWhiteSprite();
        Assert.Same(Texture2D.White, target.FindComponent<UILib.Image>()!.MainTexture);
    }

    [Fact]
    public void Only_a_part_of_a_raw_image_may_take_clicks()
    {
        var image = target.AddComponent<UILib.RawImage>();
        image.UiRect.SizeDelta = new Vector2(200);
        Step();
        // The image is 200 wide around x = 640, so it covers 540 to 740: 700 is a hit and 800 is
        // not. An event size of 50 narrows this to 615 to 665 and loses 700. A size of 500 would
        // reach 890, yet 800 still misses, because the rectangle stays the outer limit.
        Assert.Equal((true, true, false), Hits());
        image.SetEventSize(50, 50);
        Assert.Equal((true, false, false), Hits());
        image.SetEventSize(500, 500);
        Assert.Equal((true, true, false), Hits());
        Assert.Equal(new Vector2(200), image.UiRect.SizeDelta);

        (bool, bool, bool) Hits() => (IsHit(640, 360), IsHit(700, 360), IsHit(800, 360));
    }

    [Fact]
    public void A_polygon_takes_clicks_inside_its_edges_and_without_one_none()
    {
        var graphic = target.AddComponent<PolygonGraphic>();
        graphic.UiRect.SizeDelta = new Vector2(200);
        Step();
        Assert.False(IsHit(640, 360));
        Assert.Throws<InvalidOperationException>(() => graphic.IsLocationValid(new Vector2(640, 360), UiCamera));
        target.AddComponent<PolygonCollider2D>().Points = [new(-100, -100), new(100, -100), new(-100, 100)];
        // The triangle fills the lower left half of the square, where x + y is at most 0 from the
        // centre. This point is (-40, -40) and inside. The next one, (40, 40), lies within the
        // rectangle but beyond the slanted edge.
        Assert.True(IsHit(600, 320));
        Assert.False(IsHit(680, 400));
    }

    [Fact]
    public void An_outline_leaves_out_characters_without_a_shape()
    {
        var stream = new VertexStream();
        stream.AddQuad(Vector2.Zero, Vector2.One, Colour.White, default, default);
        stream.AddQuad(Vector2.One, Vector2.One, Colour.White, default, default);
        target.AddComponent<UILib.Image>();
        target.AddComponent<UILib.Outline>().ModifyMesh(stream);
        // The first quad becomes five quads of six vertices. The second has equal corners and no
        // area, so it is dropped; outlined as well, it would bring the count to 60.
        Assert.Equal(5 * 6, stream.VertexCount);
    }

    [Fact]
    public void An_atlas_finds_its_sprites_by_name()
    {
        Install();
        var atlas = Manager.LoadAtlas("shapes")!;
        Assert.Equal(["green", "red"], atlas.nameArray);
        Assert.Same(atlas.spriteArray[1], atlas.GetSprite("red"));
        Assert.Equal((-1, -1), (atlas.IndexOf("blue"), atlas.IndexOf(null)));
        Assert.Null(atlas.GetSprite("blue"));
        // Two sprites of 16 by 16 on a texture of 64 by 64 use 512 of 4096 pixels, a rate of
        // 0.125.
        Assert.Equal(2 * 16 * 16 / (64.0 * 64), atlas.EffectiveRate);
        Manager.ReleaseAsset("atlas/shapes");
    }

    [Fact]
    public void Binders_name_the_objects_of_a_view()
    {
        var inner = Child<UIViewBinder>();
        // The field entries set obj alone, so the keys take their name from this object.
        inner.SceneObject.Name = "frame";
        var outer = target.AddComponent<UIViewBinder>();
        outer.fields = [new() { obj = inner.SceneObject }, new()];
        inner.fields = [new() { obj = inner }];
        target.AddComponent<UIViewer>().binders = [outer, inner];
        Run("""
            view = {}
            function keys()
                local found = {}
                for key in pairs(view) do found[#found + 1] = key end
                table.sort(found)
                return table.concat(found, ' ')
            end
            """);
        using var table = Scripts.GetTable("view")!;
        UIViewer.ExportToLua(target, table);
        // The entry without an object adds no key. The names are sorted in Lua because pairs has
        // no fixed order.
        Assert.Equal("frame frame_frame frame_object frame_rect object", Get<string>("keys()"));

        var host = new Host();
        UIViewBinder.BindFields(outer, host);
        // The host gets the binder's own object in viewObject, even without the attribute. The
        // field after has no match in the binder and stays null.
        Assert.Equal((inner.SceneObject, null, target), (host.frame, host.after, host.viewObject));
    }

    [Fact]
    public void Small_widgets_do_their_work()
    {
        var toggle = Child<UILib.Toggle>();
        // Switched off while it is put together, so that both views are set by the time the
        // component first becomes active and shows the one for off.
        toggle.SceneObject.SetActive(false);
        var govern = toggle.SceneObject.AddComponent<ToggleViewGovern>();
        (govern.onView, govern.offView) = (new SceneObject("on"), new SceneObject("off"));
        toggle.SceneObject.SetActive(true);
        Assert.Equal((false, true), (govern.onView.OwnActive, govern.offView.OwnActive));
        toggle.IsOn = true;
        Assert.Equal((true, false), (govern.onView.OwnActive, govern.offView.OwnActive));
        // The two views have no parent, so destroying the target would leave them behind.
        EngineObject.Destroy(govern.onView);
        EngineObject.Destroy(govern.offView);

        var frames = Child<UISequenceFrame, UILib.Image>();
        frames.sprites = [UILib.Image.WhiteSprite, null, Sprite.Create(Texture2D.White)];
        // A sprite lasts two and a half frames. After 2 frames the first is still there, after 3
        // the empty entry shows as no sprite, and after 6 the third is up, with the next change
        // due at 7.5.
        frames.interval = 2.5f / 60;
        var image = frames.FindComponent<UILib.Image>()!;
        image.UseWhiteSprite();
        Step(2);
        Assert.Same(frames.sprites[0], image.Sprite);
        Step();
        Assert.Null(image.Sprite);
        Step(3);
        Assert.Same(frames.sprites[2], image.Sprite);

        var border = Child<RawImageBorder, UILib.RawImage>();
        border.border = new Vector4(2);
        border.FindComponent<UILib.RawImage>()!.Texture = new Texture2D(8, 8);
        var link = Child<TextLink, UILib.Text>();
        var text = link.FindComponent<UILib.Text>()!;
        (text.Font, text.Text) = (Font.CreateDynamic("", 20), "some words");
        Step();
        // The border puts a sliced Image in the place of the RawImage, so the old component must
        // be gone after the frame.
        Assert.Null(border.FindComponent<UILib.RawImage>());
        Assert.Equal(ImageKind.Sliced, border.FindComponent<UILib.Image>()!.Kind);
        var line = Assert.Single(link.SceneObject.ComponentsBelow<UILib.Text>(), found => found != text);
        Assert.Null(line.FindComponent<TextLink>());
        // The underline is a Text itself and grows by whole characters, so its width is only near
        // that of the words.
        Assert.InRange(line.PreferredWidth, text.PreferredWidth * 0.9f, text.PreferredWidth * 1.1f);

        text.Text = "some more words than before";
        link.CreateUnderline(text);
        // The second call must replace the line of the first, or Single would find two.
        link.CreateUnderline(text);
        line = Assert.Single(link.SceneObject.ComponentsBelow<UILib.Text>(), found => found != text);
        Assert.InRange(line.PreferredWidth, text.PreferredWidth * 0.9f, text.PreferredWidth * 1.1f);
    }

    static Camera UiCamera => UIRoot.Current.GetCameraObject()!.FindComponent<Camera>()!;

    static bool IsHit(float x, float y) => UIUtil.RaycastAll(new Vector2(x, y)).Count > 0;

    T Child<T>() where T : Component => Child<T, T>();

    T Child<T, TBefore>() where T : Component where TBefore : Component
    {
        var child = new SceneObject("child", typeof(UiRect));
        child.Transform.SetParent(target.Transform, false);
        // TBefore goes first because T works on that component. With equal types this step is left
        // out, or the child would get the component twice.
        if (typeof(TBefore) != typeof(T))
            child.AddComponent<TBefore>();
        return child.AddComponent<T>();
    }

    sealed class Host : UIBindTarget
    {
#pragma warning disable CS0649 // The binder fills them.
        public SceneObject? viewObject;

        [BinderUIField]
        public EngineObject? frame;

        [BinderUIField]
        public EngineObject? missing;

        [BinderUIField]
        public EngineObject? after;
#pragma warning restore CS0649
    }
}
