/*
 * Drives buttons, toggles, sliders, scrollbars and dropdowns with simulated pointer and keys, and
 * checks values, tints, selection and the calls their listeners get. `Make` and `MakeDropdown`
 * place a control at pixel positions which `Click` and `MoveTo` then aim at, so the numbers in
 * both must fit together. Input goes through the shared `Events`, which also holds the selected
 * object that keys act on. Where a test asserts which calls came and in what order, listeners
 * write to `heard`.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class ControlTests : PointerWorld
{
    /// <summary>
    /// Collects what listeners are told, in order of arrival. The test framework makes a new
    /// instance for each test, so it starts empty.
    /// </summary>
    readonly List<object> heard = [];

    [Fact]
    public void A_button_hears_clicks_and_keys_while_it_may()
    {
        var button = Make<Button>("button", 100, 100, 80, 40);
        button.Clicked!.AddListener(() => heard.Add("click"));
        Click(120, 120);
        Assert.True(Events.SelectedObject == button.SceneObject);
        // The click has also selected the button, so Return reaches it and counts as a second
        // click.
        Key(KeyCode.Return);
        Assert.Equal(2, heard.Count);

        var group = (UiGroup)button.SceneObject.AddComponent(typeof(UiGroup));
        group.Interactable = false;
        Click(120, 120);
        // The group leaves the button's own flag alone; only `IsInteractable` takes both into
        // account.
        Assert.True(button.Interactable);
        Assert.False(button.IsInteractable());
        Assert.Equal(2, heard.Count);
        button.Clicked = null;
        group.Interactable = true;
        // A button without an event must take a click without throwing.
        Click(120, 120);
    }

    [Fact]
    public void Looks_follow_the_pointer_as_tints_that_fill_nothing_anew()
    {
        var button = Make<Button>("button", 100, 100, 80, 40);
        // Without a fade the tint is there right after the press, with no further steps needed.
        button.Colours = button.Colours with { Pressed = new Colour(0.5f, 0.5f, 0.5f), FadeDuration = 0 };
        Step();
        // Taken after a step, so the first filling of the mesh is already counted. The tint goes
        // to the renderer's colour and must leave this count as it is.
        var fills = Runtime.Current.Canvases.Fills;
        var renderer = button.TargetGraphic!.CanvasRenderer;
        MoveTo(120, 120);
        Press();
        Assert.Equal(0.5f, renderer.Colour.R);
        Release();
        Assert.NotEqual(0.5f, renderer.Colour.R);
        Assert.Equal(fills, Runtime.Current.Canvases.Fills);
    }

    [Fact]
    public void A_control_that_leaves_a_group_shows_that_it_may_be_used()
    {
        var group = Below(Root, "group", 200, 200, typeof(UiGroup));
        Get<UiGroup>(group).Interactable = false;
        var button = Get<Button>(Box(group, "button", 100, 100, 80, 40, typeof(Button)));
        var renderer = button.TargetGraphic!.CanvasRenderer;
        Assert.Equal(button.Colours.Disabled, renderer.Colour);
        button.Transform.SetParent(Root.Transform, false);
        // Leaving the group starts a fade from the disabled to the normal colour, which needs some
        // steps to end.
        Step(20);
        Assert.Equal(button.Colours.Normal, renderer.Colour);
    }

    [Fact]
    public void Keys_lead_to_the_control_that_lies_best()
    {
        // The centres are at (140, 120), (340, 130) and (160, 320). Right, Left and Up thus lead
        // to the right button, back, and to the upper one, although none is exactly in line.
        var left = Make<Button>("left", 100, 100, 80, 40);
        var right = Make<Button>("right", 300, 110, 80, 40);
        var above = Make<Button>("above", 120, 300, 80, 40);
        left.Select();
        Key(KeyCode.Right);
        Assert.True(Events.SelectedObject == right.SceneObject);
        Key(KeyCode.Left);
        Key(KeyCode.Up);
        Assert.True(Events.SelectedObject == above.SceneObject);
        Assert.Null(above.FindUp());
        // Explicit navigation ignores positions: Up now leads to a button that lies lower.
        above.Navigation = new NavigationSettings { Mode = NavigationMode.Explicit, Up = right };
        Assert.True(above.FindUp() == right);
        Assert.Equal(3, Selectable.AllSelectables.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_tick_that_a_toggle_gets_later_shows_its_state(bool isOn)
    {
        var toggle = Make<Toggle>("toggle", 0, 0, 50, 50);
        toggle.IsOn = isOn;
        Step();
        // The toggle got its state while it had no graphic, so the assignment itself must set the
        // tick's alpha.
        toggle.OnGraphic = Get<Image>(Below(toggle, "tick", 50, 50, typeof(Image)));
        Assert.Equal(isOn ? 1 : 0, toggle.OnGraphic.CanvasRenderer.Colour.A);
    }

    [Fact]
    public void A_group_keeps_one_toggle_on()
    {
        var group = (ToggleGroup)new SceneObject("group").AddComponent(typeof(ToggleGroup));
        var toggles = Enumerable.Range(0, 3).Select(i => Make<Toggle>($"{i}", i * 100, 0, 50, 50)).ToArray();
        foreach (var toggle in toggles)
        {
            toggle.Group = group;
            toggle.ValueChanged!.AddListener(isOn => heard.Add($"{toggle.Name}:{isOn}"));
        }

        toggles[0].IsOn = true;
        toggles[1].IsOn = true;
        // The toggle that was on is turned off, and says so, before the new one reports that it is
        // on.
        Assert.Equal(["0:True", "0:False", "1:True"], heard);
        heard.Clear();
        // The group doesn't allow all toggles to be off, so the last one stays on. Its listener
        // still hears that state again.
        toggles[1].IsOn = false;
        Assert.True(toggles[1].IsOn);
        Assert.Equal(["1:True"], heard);

        Click(220, 20);
        Assert.True(group.ActiveToggles().Single() == toggles[2]);
        // Turns all off although a user couldn't, and the group still forbids switching off
        // afterwards.
        group.SetAllOff();
        Assert.False(group.AnyOn() || group.AllowSwitchOff);
        // A toggle outside the group may not report to it.
        Assert.Throws<ArgumentException>(() => group.NotifyOn(Make<Toggle>("other", 0, 200, 50, 50)));
        Assert.Throws<ArgumentNullException>(() => toggles[0].OnPointerClick(null));
    }

    [Fact]
    public void A_slider_keeps_its_range_and_tells_each_change_once()
    {
        var slider = Make<Slider>("slider", 100, 100, 200, 20);
        slider.ValueChanged!.AddListener(value => heard.Add(value));
        // The value stays 0 here, so nothing is told. Of the later steps, 12 is cut to 10, the
        // second 10 changes nothing, 6.5 and 7.5 round to the even 6 and 8, and raising the
        // minimum to 9 pushes the value up.
        slider.MaxValue = 10;
        slider.Value = 12;
        slider.Value = 10;
        slider.MinValue = 5;
        slider.WholeNumbers = true;
        slider.Value = 6.5f;
        slider.Value = 7.5f;
        slider.MinValue = 9;
        Assert.Equal([10f, 6f, 8f, 9f], heard);
        slider.MaxValue = 9;
        // An empty range from 9 to 9 gives 0 instead of dividing by zero.
        Assert.Equal(0, slider.NormalizedValue);
        slider.ValueChanged = null;
        slider.MinValue = 0;
        slider.Value = 3;
        Assert.Equal(3, slider.Value);
    }

    [Fact]
    public void A_slider_follows_the_pointer_and_the_keys()
    {
        var slider = Make<Slider>("slider", 100, 100, 200, 20);
        var handle = Below(slider, "handle", 20, 20, typeof(Image));
        slider.HandleRect = handle;
        // The slider runs from 100 to 300, so 150 is a quarter of the way.
        Click(150, 110);
        Assert.Equal(0.25f, slider.Value, 0.01f);
        MoveTo(152, 110);
        Press();
        // Dragging by 100 of 200 pixels adds 0.5. The Left key then takes off a tenth of the
        // range.
        MoveTo(252, 110);
        Release();
        Assert.Equal(0.75f, slider.Value, 0.02f);
        Key(KeyCode.Left);
        Assert.Equal(0.65f, slider.Value, 0.02f);

        // The second argument turns the layout along with the direction, so 200 x 20 becomes 20 x
        // 200. From the top, 0.65 lies at 0.35 from the bottom.
        slider.SetDirection(SliderDirection.TopToBottom, true);
        Assert.Equal(new Vector2(20, 200), ((UiRect)slider.Transform).Rect.Size);
        Assert.Equal(0.35f, handle.AnchorMin.Y, 0.02f);
    }

    [Fact]
    public void Sliders_that_move_themselves_or_each_other_in_a_ring_come_to_rest()
    {
        Slider[] sliders = [.. Enumerable.Range(0, 12).Select(i => Make<Slider>("slider", 100, 10 * i, 200, 10))];
        sliders[0].FillRect = sliders[0].HandleRect = (UiRect)sliders[0].Transform;
        // The first slider moves its own rectangle. The other eleven form a ring, 1 moving 2 and
        // so on until 11 moves 1 again. Setting a value resizes the next slider, so this must end
        // instead of calling itself without limit.
        for (var i = 1; i < sliders.Length; i++)
            sliders[i].FillRect = sliders[i].HandleRect = (UiRect)sliders[i % 11 + 1].Transform;
        foreach (var slider in sliders)
            slider.Value = 0.5f;
        Assert.All(sliders, static slider => Assert.Equal(0.5f, slider.Value));
    }

    [Fact]
    public void A_scrollbar_shows_a_part_and_turns_pages()
    {
        var bar = Make<Scrollbar>("bar", 100, 100, 200, 20);
        var handle = Below(bar, "handle", 0, 0, typeof(Image));
        bar.HandleRect = handle;
        bar.Size = 0.25f;
        Assert.Equal((0f, 0.25f), (handle.AnchorMin.X, handle.AnchorMax.X));
        // A press beside the handle turns one page, as far as the handle is long, and doesn't jump
        // to the pointer.
        Click(290, 110);
        Assert.Equal(0.25f, bar.Value, 0.01f);
        bar.StepCount = 3;
        // Three steps allow 0, 0.5 and 1, of which 0.5 is nearest to 0.6.
        bar.Value = 0.6f;
        Assert.Equal(0.5f, bar.Value);
        bar.Navigation = new NavigationSettings { Mode = NavigationMode.Explicit };
        // No neighbour is named for Right, so the move changes the bar's own value by one step.
        bar.OnMove(new AxisEvent(Events) { Direction = MoveDirection.Right });
        Assert.Equal(1, bar.Value);
    }

    [Theory]
    [InlineData(3, 290, 1)]
    [InlineData(3, 180, 0.5f)]
    [InlineData(11, 290, 1)]
    [InlineData(0, 290, 1)]
    public void A_scrollbar_comes_to_the_pointer_whatever_its_steps(int steps, float x, float expected)
    {
        var bar = Make<Scrollbar>("bar", 100, 100, 200, 20);
        bar.HandleRect = Below(bar, "handle", 0, 0, typeof(Image));
        bar.StepCount = steps;
        bar.ValueChanged!.AddListener(value => heard.Add(value));
        MoveTo(x, 110);
        Press();
        // The button stays down, so pages keep turning until the handle has reached the pointer.
        Step(30);
        Assert.Equal(expected, bar.Value, 0.01f);
        // The values may only rise; a handle that passes the pointer and swings back would break
        // the order.
        Assert.Equal(heard.Order(), heard);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_panel_that_is_hidden_takes_its_open_dropdown_along(bool byCanvas)
    {
        var panel = Below(Root, "panel", 1280, 720, typeof(Canvas), typeof(CanvasRaycaster));
        MakeDropdown(panel);
        Make<Button>("other", 600, 100, 100, 100).Clicked!.AddListener(() => heard.Add("other"));
        Click(150, 415);
        MoveTo(650, 150);
        // The open list keeps this press from the button behind it but closes, so the next click
        // on the dropdown opens it again.
        Press();
        Release();
        Assert.Empty(heard);
        Click(150, 415);
        // Hides the panel in two ways, by its canvas or by its whole object. Either must also
        // remove what the open list put over the screen, or the last click wouldn't reach the
        // button.
        if (byCanvas)
            Get<Canvas>(panel).Enabled = false;
        else
            panel.SceneObject.SetActive(false);
        Click(650, 150);
        Assert.Equal(["other"], heard);
    }

    [Fact]
    public void Keys_do_not_reach_the_controls_of_a_hidden_panel()
    {
        var panel = Below(Root, "panel", 1280, 720, typeof(Canvas), typeof(CanvasRaycaster));
        var slider = Get<Slider>(Box(panel, "slider", 100, 100, 200, 20, typeof(Slider)));
        var toggle = Get<Toggle>(Box(panel, "toggle", 100, 200, 50, 50, typeof(Toggle)));
        var button = Make<Button>("button", 100, 300, 50, 50);
        // Turns the toggle on and selects it. Return would turn it off again if the hidden panel
        // still listened.
        Click(120, 220);
        Get<Canvas>(panel).Enabled = false;
        Key(KeyCode.Return);
        Assert.True(toggle.IsOn);
        // Selected while hidden, then shown and hidden once more: the slider must still not move.
        slider.Select();
        Get<Canvas>(panel).Enabled = true;
        Get<Canvas>(panel).Enabled = false;
        Key(KeyCode.Right);
        Assert.Equal(0, slider.Value);
        button.Select();
        // The toggle is the nearest control below, but it is hidden, so the selection stays. Once
        // its canvas is back, the same key reaches it.
        Key(KeyCode.Down);
        Assert.True(Events.SelectedObject == button.SceneObject);
        Get<Canvas>(panel).Enabled = true;
        Key(KeyCode.Down);
        Assert.True(Events.SelectedObject == toggle.SceneObject);
    }

    [Fact]
    public void A_dropdown_opens_above_everything_and_closes_with_a_choice()
    {
        var dropdown = MakeDropdown(Root);
        var caption = dropdown.CaptionText!;
        dropdown.ValueChanged!.AddListener(value => heard.Add(value));
        // Lies exactly where the list will open, and is made later than the dropdown, so it would
        // be drawn over a list that kept to the usual order.
        var cover = Make<Button>("cover", 100, 250, 200, 150);
        cover.Clicked!.AddListener(() => heard.Add("cover"));
        Assert.Equal("one", caption.Text);

        SortingLayers.SetNames("Panels");
        Root.SortingLayerName = "Panels";
        Click(150, 415);
        // The template and the caption are the first two children; the open list is the third and
        // goes when it closes.
        Assert.Equal(3, dropdown.Transform.ChildCount);
        Assert.Equal("Panels", Get<Canvas>(dropdown.Transform.GetChild(2)).SortingLayerName);
        // The list hangs down from 400 with a margin of 5 and rows of 30, so 45 further down is
        // the middle of the second row.
        Click(150, 400 - 5 - 45);
        Assert.Equal([1], heard);
        Assert.Equal("two", caption.Text);
        Assert.Equal(2, dropdown.Transform.ChildCount);

        Click(150, 415);
        // A click elsewhere closes the list without a choice, and the cover can be clicked again.
        Click(600, 600);
        Click(150, 300);
        Assert.Equal([1, "cover"], heard);
        // The value is cut to the last of the three choices.
        dropdown.Value = 17;
        Assert.Equal(2, dropdown.Value);
        dropdown.ClearOptions();
        Assert.Equal("", caption.Text);
    }

    [Fact]
    public void Keys_stay_in_an_open_dropdown()
    {
        var dropdown = MakeDropdown(Root);
        Make<Button>("behind", 100, 345, 200, 30).Clicked!.AddListener(() => heard.Add("behind"));
        Make<Button>("below", 100, 100, 200, 30);
        Click(150, 415);
        Key(KeyCode.Down);
        Key(KeyCode.Return);
        Assert.Equal(1, dropdown.Value);
        Click(150, 415);
        // More presses than there are rows: the selection must stop in the list and not go on to
        // the button below. Escape then closes it without a click on either button.
        for (var i = 0; i < 5; i++)
            Key(KeyCode.Down);
        Key(KeyCode.Escape);
        Assert.Equal(2, dropdown.Transform.ChildCount);
        Assert.Empty(heard);
    }

    /// <summary>The box begins at 400 and is 30 high; each choice takes 30.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(15, true)]
    [InlineData(40, true)]
    [InlineData(3, false)]
    public void A_dropdown_opens_to_the_side_where_more_is_seen(int count, bool isDown)
    {
        // The screen is 720 high, so there are 400 below the box and 290 above. Even 15 choices
        // (460 high) or 40 (1210), which fit on neither side, show more below. With the box at 20,
        // there is too little room below for 100, so the list opens upwards.
        var dropdown = MakeDropdown(Root);
        if (!isDown)
            ((UiRect)dropdown.Transform).SetInset(UiEdge.Bottom, 20, 30);
        dropdown.Template!.SetSize(UiAxis.Vertical, count * 30 + 10);
        // Keeps the template's upper edge at the bottom of the box: it reaches as far below as it
        // is high.
        dropdown.Template.SetInset(UiEdge.Bottom, -count * 30 - 10, count * 30 + 10);
        dropdown.ClearOptions();
        dropdown.AddOptions([.. Enumerable.Range(0, count).Select(static i => $"{i}")]);
        dropdown.Show();
        Assert.Equal(isDown, dropdown.Transform.GetChild(2).LocalPosition.Y < 0);
    }

    /// <summary>
    /// Builds a dropdown of 200 x 30 with its corner at (100, 400). Tests rely on the order of its
    /// children, template first and caption second.
    /// </summary>
    static Dropdown MakeDropdown(Component parent)
    {
        var dropdown = Get<Dropdown>(Box(parent, "dropdown", 100, 400, 200, 30, typeof(Dropdown)));
        var template = Below(dropdown, "template", 200, 200, typeof(Image));
        template.SetInset(UiEdge.Bottom, -200, 200);
        var row = Below(template, "row", 200, 30, typeof(Image), typeof(Toggle));
        row.SetInset(UiEdge.Top, 5, 30);
        dropdown.ItemText = Get<TextLabel>(Below(row, "text", 180, 30, typeof(TextLabel)));
        // The template is only a pattern for the list and must not be seen or clicked itself.
        template.SceneObject.SetActive(false);
        dropdown.Template = template;
        dropdown.CaptionText = Get<TextLabel>(Below(dropdown, "caption", typeof(TextLabel)));
        dropdown.AddOptions(["one", "two", "three"]);
        return dropdown;
    }

    /// <summary>
    /// Takes the lower left corner and the size in the pointer's coordinates: a box at 100, 100 of
    /// 80 x 40 is hit at 120, 120.
    /// </summary>
    T Make<T>(string name, float x, float y, float width, float height) where T : Selectable =>
        Get<T>(Box(Root, name, x, y, width, height, typeof(T)));
}
