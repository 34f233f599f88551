/*
 * Drives a ScrollRect with mouse, touch, wheel, scrollbars and direct assignments, and checks
 * where its content comes to rest. The constructor makes a window 200 by 300 with content 900
 * high, so AnchoredPosition.Y runs from 0 at the top to 600 at the end, while the normalized
 * position runs from 1 down to 0. Tests change the scroll or its content, step some frames to let
 * it react, and then compare places, sizes or the values in heard. Those about bars first call
 * AddBar, which puts a separate viewport between window and content.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class ScrollTests : PointerWorld
{
    readonly ScrollRect scroll;
    readonly UiRect content;
    /// <summary>
    /// Gets each value that ValueChanged reports, which is a normalized position.
    /// </summary>
    readonly List<Vector2> heard = [];

    public ScrollTests()
    {
        var window = Box(Root, "window", 100, 100, 200, 300, typeof(RectMask2D), typeof(ScrollRect));
        content = Below(window, "content", 200, 900);
        // Pinned to the top left corner, so a positive Y moves the content up and shows later
        // rows.
        content.AnchorMin = content.AnchorMax = content.Pivot = new Vector2(0, 1);
        content.AnchoredPosition = Vector2.Zero;
        // Rows start every 100 and are 90 high, so the last one ends at 890.
        for (var i = 0; i < 9; i++)
            Get<Image>(Below(content, $"row {i}", 200, 90, typeof(Image))).UiRect.SetInset(UiEdge.Top, i * 100, 90);
        scroll = Get<ScrollRect>(window);
        scroll.Content = content;
        scroll.Horizontal = false;
        scroll.ValueChanged!.AddListener(heard.Add);
        // Lets the first layout settle; what was heard during it is dropped, so tests see only the
        // moves they cause.
        Step(2);
        heard.Clear();
    }

    [Fact]
    public void Content_follows_the_pointer_flings_and_springs_back()
    {
        MoveTo(200, 200);
        Press();
        // The pointer travels 100 in all. The content may lag behind, because the first stretch
        // can go into recognizing the drag.
        for (var y = 220; y <= 300; y += 20)
            MoveTo(200, y);
        Assert.InRange(content.AnchoredPosition.Y, 60, 100);
        // Let go in mid-move, so the content must keep going by itself.
        Release();
        var flung = content.AnchoredPosition.Y;
        Step(10);
        Assert.True(content.AnchoredPosition.Y > flung + 50);
        Step(300);
        // Exactly zero, not just small: otherwise the content would creep on and listeners would
        // hear of it forever.
        Assert.Equal(Vector2.Zero, scroll.Velocity);
        var rest = heard.Count;
        Step(10);
        Assert.Equal(rest, heard.Count);

        scroll.VerticalNormalizedPosition = 1;
        Assert.Equal(0, content.AnchoredPosition.Y, 0.01f);
        Press();
        MoveTo(200, 290);
        // Pulls 140 further down with the content already at its top. It must follow, but by less
        // than the pointer's full way.
        MoveTo(200, 150);
        var pulled = content.AnchoredPosition.Y;
        Assert.InRange(pulled, -140, -20);
        Release();
        Step(120);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.5f);
    }

    [Fact]
    public void A_second_finger_takes_over_without_a_jump()
    {
        // The drag counts from 160, where it is recognized: 210 - 160 = 50. The second finger's
        // drag starts at 310 and takes over, so the first finger's move to 220 changes nothing.
        // From there 350 - 310 = 40 more gives 90, and lifting the first finger does not disturb
        // it.
        Touch(1, TouchPhase.Began, 150);
        Touch(1, TouchPhase.Moved, 160);
        Touch(1, TouchPhase.Moved, 210);
        Touch(2, TouchPhase.Began, 300);
        Touch(2, TouchPhase.Moved, 310);
        Touch(1, TouchPhase.Moved, 220);
        Assert.Equal(50, content.AnchoredPosition.Y, 0.01f);
        Touch(2, TouchPhase.Moved, 320);
        Touch(1, TouchPhase.Ended, 220);
        Touch(2, TouchPhase.Moved, 350);
        Assert.Equal(90, content.AnchoredPosition.Y, 0.01f);

        static void Touch(int finger, TouchPhase phase, float y)
        {
            Runtime.Current.Input.Add(InputEvent.OfTouch(finger, phase, new Vector2(200, y)));
            Step();
        }
    }

    [Fact]
    public void Listeners_hear_of_moves_by_any_means_and_clamped_content_stays_inside()
    {
        content.AnchoredPosition = new Vector2(0, 300);
        Step();
        // 300 of 600 is half the way. Single also demands that the move is told only once.
        Assert.Equal(0.5f, heard.Single().Y, 0.01f);
        scroll.MovementType = ScrollMovement.Clamped;
        content.AnchoredPosition = new Vector2(0, -50);
        Step();
        Assert.Equal(0, content.AnchoredPosition.Y, 0.01f);

        Wheel(0, -2);
        // Two notches of 40 each.
        Assert.Equal(80, content.AnchoredPosition.Y, 0.01f);
        // The scroll has to work without any listener object as well.
        scroll.ValueChanged = null;
        scroll.NormalizedPosition = Vector2.Zero;
        Step();
        Assert.Equal(600, content.AnchoredPosition.Y, 0.01f);
    }

    /// <summary>
    /// With the horizontal axis alone, both wheel directions move the content sideways: 40 + 40 to
    /// the left gives -80, even with a negative sensitivity. With both axes on, the vertical notch
    /// gives Y 40 and the sideways one X -40.
    /// </summary>
    [Theory]
    [InlineData(false, 40, -80, 0)]
    [InlineData(false, -40, -80, 0)]
    [InlineData(true, 40, -40, 40)]
    public void Wheel_and_touchpad_show_what_lies_to_the_right(bool isVertical, float sensitivity, float x, float y)
    {
        (scroll.Horizontal, scroll.Vertical, scroll.ScrollSensitivity) = (true, isVertical, sensitivity);
        content.SetSize(UiAxis.Horizontal, 900);
        Wheel(0, -1);
        Wheel(1, 0);
        Assert.Equal(new Vector2(x, y), content.AnchoredPosition);
    }

    [Theory]
    [InlineData(ScrollMovement.Elastic)]
    [InlineData(ScrollMovement.Clamped)]
    public void A_panel_that_grows_from_nothing_keeps_its_place(ScrollMovement movement)
    {
        scroll.MovementType = movement;
        content.AnchoredPosition = new Vector2(0, 300);
        Step();
        // Forgets the move to 300, so anything heard later comes from the scaling.
        heard.Clear();
        // Stays at scale 0 for two frames, then grows: neither the vanished size nor its return
        // may count as scrolling.
        foreach (var scale in (float[])[0, 0, 0.3f, 1])
        {
            scroll.Transform.LocalScale = new Vector3(scale);
            Step();
            Assert.Equal(300, content.AnchoredPosition.Y, 0.01f);
        }

        Assert.Empty(heard);
    }

    [Fact]
    public void Moves_before_a_layout_are_told_after_it()
    {
        content.AnchoredPosition = new Vector2(0, 300);
        scroll.Viewport = null;
        Canvas.UpdateAll();
        Step(2);
        // The layout ran between the move and the frame, yet the move must still be told, once, as
        // 1 - 300 / 600.
        Assert.Equal(0.5f, heard.Single().Y, 0.01f);
    }

    [Fact]
    public void A_place_that_is_set_before_the_first_layout_counts_with_the_size_after_it()
    {
        // Switched off while the content is rebuilt, so no size is known for it when the place is
        // set.
        scroll.Enabled = false;
        content.SceneObject.AddComponent(typeof(VerticalLayoutGroup));
        ((ContentSizeFitter)content.SceneObject.AddComponent(typeof(ContentSizeFitter))).VerticalFit = FitMode.Preferred;
        for (var i = 0; i < content.ChildCount; i++)
            ((LayoutElement)content.GetChild(i).SceneObject.AddComponent(typeof(LayoutElement))).PreferredHeight = 200;
        scroll.Enabled = true;
        scroll.VerticalNormalizedPosition = 0;
        // Nine rows of 200 make 1800, less the window's 300. No frame has run since the change, so
        // setting the place must itself bring the layout up to date.
        Assert.Equal(1500, content.AnchoredPosition.Y, 0.01f);
        // Values that are not numbers must leave the place as it was.
        scroll.VerticalNormalizedPosition = float.NaN;
        scroll.Velocity = new Vector2(float.NaN);
        Step(2);
        Assert.Equal(1500, content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void A_bar_shows_the_place_moves_the_content_and_hides_when_it_is_not_needed()
    {
        var (view, bar) = AddBar();
        Step(2);
        // The bar takes 10 and its spacing 5, which leaves 185 of 200. Its handle shows the
        // visible share, 300 / 900.
        Assert.Equal(new Vector2(185, 300), view.Rect.Size);
        Assert.Equal(1 / 3f, bar.Size, 0.01f);
        Assert.Equal(1, bar.Value, 0.01f);
        bar.Value = 0;
        Assert.Equal(600, content.AnchoredPosition.Y, 0.01f);

        // Lines at the end go, and what is left is shown.
        scroll.MovementType = ScrollMovement.Clamped;
        Step();
        content.SetSize(UiAxis.Vertical, 400);
        Step(2);
        // The content stood at 600, but at 400 high it can only go to 400 - 300 = 100. The bar
        // then covers 300 / 400 and stays at its end.
        Assert.Equal((100, 0.75f, 0), (content.AnchoredPosition.Y, bar.Size, bar.Value));

        scroll.Vertical = false;
        Step(3);
        Assert.Equal((false, new Vector2(200, 300)), (bar.SceneObject.Active, view.Rect.Size));
        scroll.Vertical = true;
        Step(3);
        Assert.Equal((true, new Vector2(185, 300)), (bar.SceneObject.Active, view.Rect.Size));
        // The content is now lower than the window, so the bar goes although scrolling stays on.
        content.SetSize(UiAxis.Vertical, 100);
        Step(3);
        Assert.Equal((false, new Vector2(200, 300)), (bar.SceneObject.Active, view.Rect.Size));

        // The window gets too small for the content, and large enough again.
        for (var i = 0; i < 4; i++)
        {
            // At 80 the window is lower than the content's 100 and needs the bar; at 300 it does
            // not.
            var isSmall = i % 2 == 0;
            scroll.OwnRect!.SetSize(UiAxis.Vertical, isSmall ? 80 : 300);
            Step(3);
            Assert.Equal((isSmall, isSmall ? 185 : 200), (bar.SceneObject.Active, view.Rect.Width));
        }

        // The content still fits at this point, so only the setting can bring the bar back.
        scroll.VerticalScrollbarVisibility = ScrollbarVisibility.Always;
        Step(3);
        Assert.True(bar.SceneObject.Active);
    }

    /// <summary>Whatever window and content have been before.</summary>
    [Fact]
    public void Two_bars_are_there_only_when_the_content_needs_them()
    {
        var (view, vertical) = AddBar();
        var horizontal = Get<Scrollbar>(Below(scroll, "lower bar", 200, 15, typeof(Image), typeof(Scrollbar)));
        var place = (UiRect)horizontal.Transform;
        (place.AnchorMin, place.AnchorMax, place.Pivot, place.SizeDelta) = (default, Vector2.UnitX, default, new Vector2(0, 15));
        (scroll.Horizontal, scroll.HorizontalScrollbar) = (true, horizontal);
        scroll.HorizontalScrollbarVisibility = ScrollbarVisibility.WhenNeededWithRoom;
        var random = new Random(1);
        // Window and content go on from the previous round, so each result must depend on the
        // present sizes alone.
        for (var i = 0; i < Endurance.Choose(300, 30_000); i++)
        {
            var (window, size) = (AnySize(), AnySize());
            for (var axis = UiAxis.Horizontal; axis <= UiAxis.Vertical; axis++)
            {
                scroll.OwnRect!.SetSize(axis, window[(int)axis]);
                content.SetSize(axis, size[(int)axis]);
            }

            Step(2);
            // One bar can make the other necessary. With a window of 100 by 100 and content of 90
            // by 110, the height needs a bar; that leaves 85 of width, less than 90, so both
            // appear. The second line reads both old values before it writes, and one pass is
            // enough, as there are only two axes.
            var (isWide, isHigh) = (size.X > window.X, size.Y > window.Y);
            (isWide, isHigh) = (isWide || (isHigh && size.X > window.X - 15), isHigh || (isWide && size.Y > window.Y - 15));
            Assert.Equal((isWide, isHigh), (horizontal.SceneObject.Active, vertical.SceneObject.Active));
            Assert.Equal(window - new Vector2(isHigh ? 15 : 0, isWide ? 15 : 0), view.Rect.Size);
        }

        // Bars that stand beside the viewport may lose it.
        scroll.Viewport = null;
        Step(2);

        // Sizes from 80 to 130 in steps of 10, close enough together for the 15 of a bar to matter
        // often.
        Vector2 AnySize() => new Vector2(random.Next(8, 14), random.Next(8, 14)) * 10;
    }

    /// <summary>Text gets higher in less room, a picture that keeps its proportions lower: neither makes the bar flicker.</summary>
    [Theory]
    [InlineData(true, 290, 185)]
    [InlineData(true, 20, 200)]
    [InlineData(false, 290, 200)]
    [InlineData(false, 310, 185)]
    public void Content_that_gets_its_height_from_its_width_makes_room_for_the_bar(bool isText, float height, float width)
    {
        // A panel opens: everything is laid out for the first time.
        scroll.Enabled = false;
        var (view, bar) = AddBar();
        (content.AnchorMin, content.AnchorMax, content.SizeDelta) = (new Vector2(0, 1), Vector2.One, Vector2.Zero);
        UiComponent sizer;
        if (isText)
        {
            var label = (TextLabel)content.SceneObject.AddComponent(typeof(TextLabel));
            (label.Font, label.FontSize) = (Font.CreateDynamic("", 20), 20);
            // For text, height only sets the number of repeats: 290 gives 29 and needs the bar, 20
            // gives 2 and fits.
            label.Text = string.Concat(Enumerable.Repeat("some words and more ", (int)height / 10));
            sizer = (UiComponent)content.SceneObject.AddComponent(typeof(ContentSizeFitter));
            ((ContentSizeFitter)sizer).VerticalFit = FitMode.Preferred;
        }
        else
        {
            // At the full width of 200 the picture is exactly height high. With 310 it needs the
            // bar, yet at 185 wide it is only 286.75 high and would fit in 300; the bar has to
            // stay, or it would come and go.
            sizer = (UiComponent)content.SceneObject.AddComponent(typeof(AspectRatioFitter));
            var fitter = (AspectRatioFitter)sizer;
            (fitter.AspectMode, fitter.AspectRatio) = (AspectMode.WidthControlsHeight, 200 / height);
        }

        scroll.Enabled = true;
        // Each frame is checked, the first included, so a bar that flickers even once fails the
        // test.
        for (var frame = 0; frame < 5; frame++)
        {
            Step();
            Assert.Equal((width, width < 200), (view.Rect.Width, bar.SceneObject.Active));
        }

        // While it is on, the sizer sets the height, so it has to go before a height can be set by
        // hand.
        sizer.Enabled = false;
        content.SetSize(UiAxis.Vertical, 100);
        Step(3);
        Assert.Equal((200, false), (view.Rect.Width, bar.SceneObject.Active));
    }

    [Fact]
    public void Rows_out_of_sight_are_neither_drawn_nor_hit()
    {
        Assert.False(Row(0).CanvasRenderer.IsCulled);
        Assert.True(Row(8).CanvasRenderer.IsCulled);
        // At the end the window shows 600 to 900 of the content: row 8 starts at 800, while row 0
        // ends at 90.
        scroll.VerticalNormalizedPosition = 0;
        Step(2);
        Assert.True(Row(0).CanvasRenderer.IsCulled);
        Assert.False(Row(8).CanvasRenderer.IsCulled);
    }

    static void Wheel(float x, float y)
    {
        // The pointer has to be over the window, or the wheel would not reach the scroll.
        MoveTo(200, 200);
        Runtime.Current.Input.Add(InputEvent.OfScroll(new Vector2(x, y)));
        Step();
    }

    /// <summary>10 wide, and 5 away from the viewport.</summary>
    (UiRect View, Scrollbar Bar) AddBar()
    {
        var bar = Get<Scrollbar>(Below(scroll, "bar", 10, 300, typeof(Image), typeof(Scrollbar)));
        var place = (UiRect)bar.Transform;
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (new Vector2(1, 0), Vector2.One, Vector2.One);
        place.SizeDelta = new Vector2(10, 0);
        // Puts value 1 at the top, in line with the normalized position.
        bar.Direction = SliderDirection.BottomToTop;
        // The size here is only a start: with WhenNeededWithRoom the scroll sizes the viewport
        // itself, to 185 or 200 wide.
        var view = Below(scroll, "view", 10, 10);
        // The content moves below the viewport and keeps its local values, not its place in the
        // world.
        content.SetParent(view, false);
        scroll.Viewport = view;
        scroll.VerticalScrollbar = bar;
        scroll.VerticalScrollbarVisibility = ScrollbarVisibility.WhenNeededWithRoom;
        scroll.VerticalScrollbarSpacing = 5;
        return (view, bar);
    }

    Image Row(int index) => Get<Image>(content.GetChild(index));
}
