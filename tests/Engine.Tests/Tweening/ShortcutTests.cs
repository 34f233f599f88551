/*
 * Checks the shortcut methods that tween properties of cameras, lights, materials, UI objects and
 * texts. Nearly all of them go through Check, which plays a tween of 1 second in two steps of 0.5
 * and compares the property half way and at the end. The ease is linear, so the expected middle is
 * the mean of start and end. Starts that a test does not set are the defaults of the object or
 * what the check before it left behind, so the order of the checks matters.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class ShortcutTests : UiWorld
{
    public ShortcutTests()
    {
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
        TweenManager.DefaultEase = Ease.Linear;
    }

    [Fact]
    public void Every_property_goes_half_way_and_all_the_way()
    {
        var camera = (Camera)new SceneObject("camera").AddComponent(typeof(Camera));
        // The middle of 1500 rests on a default of 1000; the lines below use the defaults of their
        // properties in the same way.
        Check(camera.FarClip(2000, 1), () => camera.FarClip, 1500, 2000);
        Check(camera.NearClip(1.3f, 1), () => camera.NearClip, 0.8f, 1.3f);
        Check(camera.FieldOfView(100, 1), () => camera.FieldOfView, 80, 100);
        Check(camera.OrthographicSize(15, 1), () => camera.OrthographicSize, 10, 15);
        Check(camera.ViewportRect(new Rect(0.5f, 0, 0.5f, 1), 1), () => camera.ViewportRect.X, 0.25f, 0.5f);
        camera.BackgroundColour = Colour.Black;
        Check(camera.Colour(Colour.White, 1), () => camera.BackgroundColour.G, 0.5f, 1);
        camera.ShakePosition(1);
        camera.ShakeRotation(1);
        // Both shakes have the camera itself as their target, so Kill finds and counts them by it.
        Assert.Equal(2, TweenShortcuts.Kill(camera));

        var light = (Light)new SceneObject("light").AddComponent(typeof(Light));
        Check(light.Intensity(3, 1), () => light.Intensity, 2, 3);
        Check(light.ShadowStrength(1, 1), () => light.ShadowStrength, 0.5f, 1);
        Check(light.BlendColour(Colour.Black, 1), () => light.Colour.R, 0.5f, 0);
        // The check before left the light black. Each blend adds its own change instead of writing
        // a whole colour, so red and green running together end as yellow.
        light.BlendColour(new Colour(1, 0, 0), 1);
        light.BlendColour(new Colour(0, 1, 0), 1);
        Step();
        Step();
        Assert.Equal((1, 1, 0), (light.Colour.R, light.Colour.G, light.Colour.B));

        var trail = (TrailRenderer)new SceneObject("trail").AddComponent(typeof(TrailRenderer));
        Check(trail.Resize(3, 5, 1), () => trail.EndWidth, 3, 5);
        var line = (LineRenderer)new SceneObject("line").AddComponent(typeof(LineRenderer));
        var (dark, bright) = (new ColourPair(Colour.Black, Colour.Black), new ColourPair(Colour.Black, Colour.White));
        // This shortcut takes its start as an argument: the end of the line goes from black to
        // white whatever colour it had.
        Check(line.Colour(dark, bright, 1), () => line.EndColour.R, 0.5f, 1);

        // This tween is itself the target: it lasts 100 seconds, so it still lives while its speed
        // goes from 1 to 3.
        var slow = TweenManager.To(_ => { }, 0, 1, 100);
        Check(slow.TimeScale(3, 1), () => slow.timeScale, 2, 3);
    }

    [Fact]
    public void Materials_change_by_name_and_by_id()
    {
        var material = new Material(Canvas.DefaultMaterial()) { Colour = new Colour(0.2f, 0.4f, 0.6f) };
        Check(material.Fade(0, 1), () => material.Colour.A, 0.5f, 0);
        // A fade changes only alpha and leaves the other channels as they were.
        Assert.Equal(0.4f, material.Colour.G);
        material.SetFloat("_Speed", 2);
        Check(material.Float(4, "_Speed", 1), () => material.GetFloat("_Speed"), 3, 4);
        material.SetColour("_Glow", Colour.Black);
        Check(material.Colour(Colour.White, PropertyIds.Of("_Glow"), 1), () => material.GetColour("_Glow").B, 0.5f, 1);
        Check(material.TextureOffset(new Vector2(0, 2), 1), () => material.MainTextureOffset.Y, 1, 2);

        // This tween is never stepped, so it is the only one left for the material: Pause counts
        // it, and Kill still finds it while it is paused.
        material.TextureTiling(Vector2.Zero, 1);
        Assert.Equal(1, TweenShortcuts.Pause(material));
        Assert.Equal(1, TweenShortcuts.Kill(material));
        // No target is no error and gives 0, whereas a scene object is refused with an exception.
        Assert.Equal(0, TweenShortcuts.Kill(null));
        Assert.Throws<ArgumentException>(() => TweenShortcuts.Kill(Root.SceneObject));
    }

    [Fact]
    public void Canvas_objects_fade_fill_and_move()
    {
        var rect = Below(Root, "box", typeof(Image), typeof(Outline), typeof(LayoutElement));
        var (image, outline, element) = (Get<Image>(rect), Get<Outline>(rect), Get<LayoutElement>(rect));
        image.Colour = new Colour(0.2f, 0.2f, 0.2f);
        Check(image.Fade(0, 1), () => image.Colour.A, 0.5f, 0);
        Assert.Equal(0.2f, image.Colour.R);
        Check(image.Colour(Colour.White, 1), () => image.Colour.R, 0.6f, 1);
        Check(image.FillAmount(0, 1), () => image.FillAmount, 0.5f, 0);
        outline.EffectDistance = Vector2.Zero;
        Check(outline.ScaleTo(new Vector2(4, 2), 1), () => outline.EffectDistance.Y, 1, 2);
        element.MinWidth = element.MinHeight = 0;
        // The last argument snaps to whole numbers, so the height half way is 4 and not 4.5.
        Check(element.MinSize(new Vector2(5, 9), 1, true), () => element.MinHeight, 4, 9);
        var gradient = new Gradient { ColourKeys = [new(Colour.Black, 0), new(Colour.White, 0.5f), new(Colour.Black, 1)] };
        // The gradient is white in its middle and black at both ends, so red goes up to 1 and back
        // to 0.
        Check(image.GradientColour(gradient, 1), () => image.Colour.R, 1, 0);

        var group = (UiGroup)rect.SceneObject.AddComponent(typeof(UiGroup));
        Check(group.Fade(0, 1), () => group.Alpha, 0.5f, 0);
        Check(rect.MoveAnchoredX(10, 1), () => rect.AnchoredPosition.X, 5, 10);
        Check(rect.MoveAnchored3DZ(10, 1), () => rect.LocalPosition.Z, 5, 10);
        Check(rect.Resize(new Vector2(200, 0), 1), () => rect.SizeDelta.Y, 50, 0);
        Check(rect.MovePivotY(1, 1), () => rect.Pivot.Y, 0.75f, 1);
        // One jump has its top half way, at the full height of 8, and lands at 0.
        Check(rect.JumpAnchored(new Vector2(20, 0), 8, 1, 1), () => rect.AnchoredPosition.Y, 8, 0);
        rect.ShakeAnchored(1);
        Step();
        Step();
        // A shake must give back the place where it began, which is where the jump landed.
        Assert.Equal(new Vector2(20, 0), rect.AnchoredPosition);
    }

    [Fact]
    public void Scrolling_down_moves_nothing_sideways()
    {
        var window = Below(Root, "window", 300, 100);
        var content = Below(window, "content", 200, 500);
        // With anchors and pivot at the top left, the anchored position counts from that corner of
        // the window, and scrolling down raises Y.
        content.AnchorMin = content.AnchorMax = content.Pivot = new Vector2(0, 1);
        content.AnchoredPosition = new Vector2(50, 0);
        var scroll = window.SceneObject.AddComponent<ScrollRect>();
        (scroll.Content, scroll.Horizontal) = (content, false);
        scroll.ScrollToVertical(0, 1);
        Step();
        Step();
        // At the bottom, content of 500 in a window of 100 is moved up by 400. X keeps its 50,
        // although the content is narrower than the window.
        Assert.Equal(new Vector2(50, 400), content.AnchoredPosition);
    }

    /// <summary>
    /// Half of the 13 characters of the second text are 6 when tags are plain text; as rich text
    /// only the six visible ones count, so three are shown and the tags come whole. With
    /// scrambling, places not yet typed show an x, while spaces and tags stay. The last text ends
    /// in a surrogate pair, which must not be cut in two.
    /// </summary>
    [Theory]
    [InlineData("Hello", true, TextScramble.None, "He", "Hello")]
    [InlineData("<b>Hi</b> you", true, TextScramble.None, "<b>Hi</b> ", "<b>Hi</b> you")]
    [InlineData("<b>Hi</b> you", false, TextScramble.None, "<b>Hi<", "<b>Hi</b> you")]
    [InlineData("<b>ab cd", true, TextScramble.Given, "<b>ax xx", "<b>ab cd")]
    [InlineData("ab cd e", true, TextScramble.Given, "ab cx x", "ab cd e")]
    [InlineData("a\U0001F600", true, TextScramble.None, "a", "a\U0001F600")]
    public void Texts_are_typed(string text, bool richText, TextScramble scramble, string half, string whole)
    {
        var label = Get<TextLabel>(Below(Root, "label", typeof(TextLabel)));
        label.Text = "old";
        label.TypeText(text, 1, richText, scramble, "x");
        Step();
        Assert.Equal(half, label.Text);
        Step();
        Assert.Equal(whole, label.Text);
    }

    /// <summary>Layers of the UI are as small as the world before their camera.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0.01f)]
    public void A_rectangle_finds_the_place_of_another(float scale)
    {
        var layer = Below(Root, "layer", 1280, 720);
        layer.LocalScale = new Vector3(scale);
        var (from, to) = (Below(layer, "from", 100, 50), Below(layer, "to", 20, 20));
        (from.Pivot, from.AnchoredPosition) = (Vector2.Zero, new Vector2(30, 40));
        to.AnchoredPosition = new Vector2(-200, 10);
        to.AnchoredPosition = TweenUiUtils.SwitchToRect(from, to);
        Assert.True(Vector2.Distance(new Vector2(80, 65), to.AnchoredPosition) < 0.01f, $"{to.AnchoredPosition}");
    }

    /// <summary>
    /// Expects a tween of 1 second that nothing has stepped yet, and that it is gone once it is
    /// complete. Other tweens alive at the time move along with it.
    /// </summary>
    static void Check(Tween tween, Func<float> read, float half, float end)
    {
        Step();
        Assert.Equal(half, read(), 3);
        Step();
        Assert.Equal(end, read(), 3);
        Assert.False(tween.IsActive);
    }

    static void Step() => TweenManager.ManualUpdate(0.5f, 0.5f);
}
