/*
 * Sends mouse and touch events through the event system and checks which objects are hit and which
 * handlers are called, in what order. Small components on the boxes write to the static list
 * Calls, which the constructor empties for each test; tests of one collection do not run side by
 * side, so they can share it. MoveTo, Press, Release and Touch go through the input, while Hit
 * asks the event system directly what lies at a point, without a frame in between.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class PointerTests : PointerWorld
{
    static readonly List<string> Calls = [];

    public PointerTests() => Calls.Clear();

    [Fact]
    public void A_click_is_a_press_and_a_release_on_the_same_object()
    {
        EngineEar.Expect("wanted");
        // The failing component comes before the recorder on the same object, so the click in the
        // list shows that its error does not keep the next handler from being called.
        Box(Root, "box", 100, 100, 50, 50, typeof(Failing), typeof(Recorder));
        MoveTo(120, 120);
        Press();
        Release();
        Assert.Equal(["box enter", "box down", "box up", "box click 1"], Calls);
        Assert.Equal(1, Failing.Count);

        Calls.Clear();
        // Clicks that follow soon on the same object go on counting from the first one.
        Click(120, 120);
        Click(120, 120);
        Assert.Equal(["box click 2", "box click 3"], Calls.Where(call => call.Contains("click")));
        Step(30);
        Calls.Clear();
        Press();
        // The button is let go away from the box, so there is an up but no click.
        MoveTo(300, 300);
        Release();
        Assert.Equal(["box down", "box exit", "box up"], Calls);
    }

    [Fact]
    public void Enter_and_exit_run_along_the_parents_also_when_something_is_hidden()
    {
        var outer = Box(Root, "outer", 0, 0, 300, 300, typeof(Recorder));
        var inner = Box(outer, "inner", 50, 50, 100, 100, typeof(Recorder));
        MoveTo(60, 60);
        // This point lies in the outer box alone. The outer box was entered together with the
        // inner one and stays entered, so it gets neither an exit nor a second enter.
        MoveTo(200, 200);
        MoveTo(60, 60);
        Assert.Equal(["inner enter", "outer enter", "inner exit", "inner enter"], Calls);
        Calls.Clear();
        // The pointer does not move, yet the next frame finds the inner box gone and tells it of
        // the exit. The pointer is still over the outer box, which hears nothing.
        inner.SceneObject.SetActive(false);
        Step();
        Assert.Equal(["inner exit"], Calls);
        MoveTo(500, 500);
        Assert.Equal(["inner exit", "outer exit"], Calls);
    }

    [Fact]
    public void A_drag_of_another_object_takes_the_press_away()
    {
        // The list handles drags and the button within it does not, so a press on the button
        // offers the drag to its parent.
        var list = Box(Root, "list", 0, 0, 300, 300, typeof(Dragged));
        Box(list, "button", 0, 0, 100, 100, typeof(Recorder));
        MoveTo(50, 50);
        Press();
        // Three units are not enough to begin a drag; the next move, 30 from the press, is. The
        // button then gets its up before the first drag call and no click at the end.
        MoveTo(53, 50);
        MoveTo(80, 50);
        Release();
        Assert.Equal(
            ["button enter", "button down", "list potential", "list begin", "button up", "list drag", "list end"],
            Calls);
    }

    [Fact]
    public void The_front_graphic_takes_the_hit()
    {
        // Siblings are drawn in order, so "front" lies over the panel, and the panel over "back".
        Box(Root, "back", 0, 0, 100, 100, typeof(Recorder));
        var panel = Below(Root, "panel", 1280, 720, typeof(Canvas), typeof(CanvasRaycaster));
        Box(panel, "in panel", 0, 0, 100, 100, typeof(Recorder));
        Box(Root, "front", 0, 0, 100, 100, typeof(Recorder));
        Assert.Equal("front", Hit(50, 50));

        var canvas = Get<Canvas>(panel);
        // With its own sorting the panel leaves the order of the siblings: 1 puts it over the
        // root's graphics and -1 under them.
        canvas.OverrideSorting = true;
        canvas.SortingOrder = 1;
        Assert.Equal("in panel", Hit(50, 50));
        canvas.SortingOrder = -1;
        Assert.Equal("front", Hit(50, 50));

        // Child 2 is "front" and child 0 is "back". Without them as targets the hit goes through
        // to the panel, although it is sorted behind.
        Get<Image>(Root.Transform.GetChild(2)).RaycastTarget = false;
        Get<Image>(Root.Transform.GetChild(0)).RaycastTarget = false;
        Assert.Equal("in panel", Hit(50, 50));
        // A canvas without an active raycaster gives no hits, even if its graphics are targets.
        Get<CanvasRaycaster>(panel).Enabled = false;
        Assert.Null(Hit(50, 50));
    }

    [Fact]
    public void What_is_scaled_to_nothing_takes_no_hits()
    {
        var box = Box(Root, "box", 0, 0, 100, 100);
        // Scaled by half about its centre, the box covers 25 to 75, so 50 is hit and 20 is not.
        box.LocalScale = new Vector3(0.5f);
        Assert.Equal("box", Hit(50, 50));
        Assert.Null(Hit(20, 50));
        // A scale of zero leaves no area. Neither the former centre nor a point far off may count
        // as inside.
        box.LocalScale = Vector3.Zero;
        Assert.Null(Hit(50, 50));
        Assert.Null(Hit(500, 500));
    }

    [Fact]
    public void Hits_come_in_the_order_of_the_picture()
    {
        SortingLayers.SetNames("Panels", "Top");
        var first = Panel("first");
        // Lies away from the tested point, so it does not change which box is hit there.
        Box(first, "behind", 300, 0, 100, 100);
        Box(first, "first box", 0, 0, 100, 100);
        Box(Panel("second"), "second box", 0, 0, 100, 100);
        Assert.Equal("second box", Hit(50, 50));
        // Layer and order are the same for both panels, so the later sibling is in front.
        first.Transform.MoveToLastSibling();
        Assert.Equal("first box", Hit(50, 50));

        // A layer counts before any order.
        first.SortingOrder = 5;
        // The first panel is now the last sibling, so child 0 is the second one. "Top" is named
        // after "Panels" and wins although the other canvas has the order 5.
        Get<Canvas>(Root.Transform.GetChild(0)).SortingLayerName = "Top";
        Assert.Equal("second box", Hit(50, 50));

        Canvas Panel(string name)
        {
            var canvas = Get<Canvas>(Below(Root, name, 1280, 720, typeof(Canvas), typeof(CanvasRaycaster)));
            (canvas.OverrideSorting, canvas.SortingLayerName) = (true, "Panels");
            return canvas;
        }
    }

    [Fact]
    public void What_lies_over_the_screen_is_hit_before_what_cameras_show_one_after_another()
    {
        SortingLayers.SetNames("Panels");
        Box(Before(1, "Panels"), "behind", 100, 100, 50, 50);
        Assert.Equal("behind", Hit(120, 120));
        // Among cameras the greater depth is in front. The canvas of depth 0 is made last and
        // still loses, so the order of creation does not decide.
        Box(Before(2, "Panels"), "between", 100, 100, 50, 50);
        Box(Before(0, "Panels"), "first", 100, 100, 50, 50);
        Assert.Equal("between", Hit(120, 120));
        // The root lies over the screen and has no camera here, so its box comes before those of
        // all three cameras.
        Box(Root, "front", 100, 100, 50, 50, typeof(Recorder));
        Click(120, 120);
        Assert.Equal(["front enter", "front down", "front up", "front click 1"], Calls);

        // Makes a canvas with a raycaster and a camera of its own, outside the root.
        static Canvas Before(int depth, string layer)
        {
            var canvas = new SceneObject("panel").AddComponent<Canvas>();
            canvas.SceneObject.AddComponent<CanvasRaycaster>();
            canvas.Camera = new SceneObject("eye").AddComponent<Camera>();
            (canvas.Camera.Depth, canvas.RenderMode) = (depth, CanvasRenderMode.BeforeCamera);
            canvas.SortingLayerName = layer;
            return canvas;
        }
    }

    [Fact]
    public void A_canvas_that_is_switched_on_takes_all_hits_again_at_once()
    {
        var panel = Below(Root, "panel", 1280, 720, typeof(Canvas), typeof(CanvasRaycaster));
        Box(panel, "box", 0, 0, 100, 100);
        var canvas = Get<Canvas>(panel);
        Assert.Equal("box", Hit(50, 50));
        canvas.Enabled = false;
        Assert.Null(Hit(50, 50));
        // Added and stepped while the canvas is off, so the new box has to be found as soon as the
        // canvas is on again, with no frame in between.
        Box(panel, "new", 20, 20, 10, 10);
        Step();
        canvas.Enabled = true;
        Assert.Equal("box", Hit(50, 50));
        Assert.Equal("new", Hit(25, 25));
    }

    [Fact]
    public void Masks_and_groups_cut_hits()
    {
        var window = Box(Root, "window", 100, 100, 100, 100, typeof(RectMask2D));
        // The content reaches from 50 to 350 across, but its window from 100 to 200. At 250 the
        // content is cut away, and nothing else lies there.
        var content = Box(window, "content", -50, 0, 300, 100, typeof(UiGroup));
        Assert.Equal("content", Hit(150, 150));
        Assert.Null(Hit(250, 150));
        // The group takes its graphics out of the hits, so the window behind them is found.
        Get<UiGroup>(content).BlocksRayCasts = false;
        Assert.Equal("window", Hit(150, 150));

        var outer = Below(content, "free", 300, 100, typeof(Image), typeof(UiGroup));
        Assert.Equal("window", Hit(150, 150));
        // A group below a group that blocks nothing is bound by it as well, until it ignores its
        // parents.
        Get<UiGroup>(outer).IgnoreParents = true;
        Assert.Equal("free", Hit(150, 150));

        // Without its picture a mask cuts neither the view nor hits.
        var mask = Box(Root, "mask", 500, 100, 100, 100, typeof(Mask));
        // The inner box reaches from 500 to 800 and the mask to 600, so 650 is hit only once the
        // mask has stopped cutting.
        Box(mask, "inside", 0, 0, 300, 100);
        Assert.Null(Hit(650, 150));
        Get<Image>(mask).Enabled = false;
        Assert.Equal("inside", Hit(650, 150));
    }

    [Fact]
    public void The_left_button_is_a_touch_with_the_number_of_its_pointer()
    {
        var box = Box(Root, "box", 100, 100, 50, 50, typeof(Asking));
        MoveTo(120, 120);
        Press();
        Release();
        // The touch is asked for from within the click handler, so it must still be there in the
        // frame of the release and carry the number of the pointer.
        Assert.Equal(["True"], Calls);
        Assert.True(Events.IsPointerOver(0));
        MoveTo(500, 500);
        Assert.False(Events.IsPointerOver(0));
        Assert.True(box != null);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_stops_the_events_ends_a_drag_without_a_click(bool isModule)
    {
        Box(Root, "box", 0, 0, 300, 300, typeof(Dragged), typeof(Recorder));
        MoveTo(50, 50);
        Press();
        MoveTo(80, 50);
        Calls.Clear();
        // Both the module and the event system itself can be switched off, and each must end the
        // drag in the same way.
        SwitchableComponent stopped = isModule ? Get<StandardInputModule>(Events) : Events;
        stopped.Enabled = false;
        // There is no step in between: up, end and exit come while the component is being switched
        // off.
        Assert.Equal(["box up", "box end", "box exit"], Calls);
        // Let go while nothing listens, so this may not become a click later. Once switched on,
        // the box is entered anew.
        Release();
        stopped.Enabled = true;
        Step();
        Assert.Equal("box enter", Calls[^1]);
    }

    [Fact]
    public void Whoever_minimises_the_window_while_he_holds_a_button_does_not_click()
    {
        Box(Root, "box", 0, 0, 300, 300, typeof(Recorder));
        MoveTo(50, 50);
        Press();
        // Pausing ends the press. The release that arrives meanwhile brings an up without a click,
        // and after the return the box is left and entered again.
        Runtime.Current.Program.SetPaused(true);
        Release();
        Runtime.Current.Program.SetPaused(false);
        Step();
        Assert.Equal(["box enter", "box down", "box up", "box exit", "box enter"], Calls);
        // The broken-off press has not been counted, so the next click is number 1.
        Click(50, 50);
        Assert.Equal("box click 1", Calls[^1]);
    }

    [Fact]
    public void An_event_system_finds_the_module_that_was_there_first()
    {
        Events.Enabled = false;
        // The module exists before the event system is added to the same object, so the system has
        // to look for it instead of waiting for it to report itself.
        var target = new SceneObject("late", typeof(StandardInputModule));
        target.AddComponent(typeof(EventSystem));
        Box(Root, "box", 100, 100, 50, 50, typeof(Recorder));
        MoveTo(120, 120);
        Assert.Equal(["box enter"], Calls);
    }

    [Fact]
    public void A_finger_is_over_a_thing_until_it_is_lifted_and_taps_twice_as_a_mouse_clicks()
    {
        var panel = Box(Root, "panel", 100, 100, 50, 50, typeof(Recorder), typeof(Closing));
        Box(Root, "box", 300, 100, 50, 50, typeof(Recorder));
        // The mouse rests on the box first. The touch on the panel takes over, which is why the
        // box gets its exit too.
        MoveTo(320, 120);
        Calls.Clear();
        Touch(TouchPhase.Began, 120);
        Touch(TouchPhase.Ended, 120);
        // The click handler has hidden the panel, but the finger still counts as over it in the
        // frame in which it is lifted; the exits come with the next step.
        Assert.False(panel.SceneObject.Active);
        Assert.True(Events.IsPointerOver(0));
        Step();
        Assert.Equal(["panel enter", "panel down", "panel up", "panel click 1", "panel exit", "box exit"], Calls);

        // Only a mouse that moves itself is somewhere without a touch.
        Calls.Clear();
        for (var i = 0; i < 2; i++)
        {
            Touch(TouchPhase.Began, 320);
            Touch(TouchPhase.Ended, 320);
            Step(5);
        }

        string[] tap = ["box enter", "box down", "box up", "box click 1", "box exit"];
        // The second tap comes a few frames later at the same place and gives the same calls, with
        // 2 as its count.
        Assert.Equal([.. tap, .. tap.Select(static call => call.Replace('1', '2'))], Calls);
        // One unit is enough to count as a movement and brings the mouse back to the box.
        MoveTo(321, 120);
        Assert.Equal("box enter", Calls[^1]);
    }

    [Fact]
    public void A_touch_that_the_desktop_takes_away_is_no_click()
    {
        Box(Root, "box", 0, 0, 300, 300, typeof(Dragged), typeof(Recorder));
        Touch(TouchPhase.Began, 50);
        // Ends the press like a lifted finger, with up and exit, but without a click. In this
        // frame the pointer still counts as over the box.
        Touch(TouchPhase.Cancelled, 50);
        Assert.True(Events.IsPointerOver(0));
        Touch(TouchPhase.Began, 50);
        Touch(TouchPhase.Moved, 80);
        Touch(TouchPhase.Cancelled, 80);
        string[] press = ["box enter", "box down", "box potential"];
        // The first touch has not moved, so it gets no end of a drag; the second has begun one and
        // hears the end after the up.
        Assert.Equal([.. press, "box up", "box exit", .. press, "box begin", "box drag", "box up", "box end", "box exit"], Calls);
        // Cancelled touches leave no count behind, so this is click 1.
        Touch(TouchPhase.Began, 50);
        Touch(TouchPhase.Ended, 50);
        Assert.Contains("box click 1", Calls);
    }

    [Fact]
    public void What_fills_the_window_hears_its_outermost_pixels()
    {
        const float farAway = 1000;
        (Root.RenderMode, Root.Camera) = (CanvasRenderMode.BeforeCamera, new SceneObject("eye").AddComponent<Camera>());
        (Root.Camera.Orthographic, Root.Camera.OrthographicSize) = (true, 3.6f);
        // Floats grow coarser away from zero: near 1000 neighbours lie about 0.00006 apart.
        // Rounding at the rim therefore weighs more here than at the origin.
        Root.Camera.Transform.Position = new Vector3(farAway, farAway, 0);
        var scaler = Root.SceneObject.AddComponent<CanvasScaler>();
        (scaler.ScaleMode, scaler.MatchMode) = (CanvasScaleMode.WithScreenSize, ScreenMatchMode.Expand);
        scaler.ReferenceResolution = new Vector2(1280, 720);
        // Stretched over its whole parent and masked by itself, so a corner pixel has to pass the
        // test of the graphic and that of the mask.
        var all = Below(Root, "all", typeof(Image), typeof(RectMask2D));
        (all.AnchorMin, all.AnchorMax, all.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        foreach (var (width, height) in new[] { (1280, 720), (1366, 768), (1600, 1000), (1920, 1080) })
        {
            Runtime.Current.Rendering.ScreenSize = (width, height);
            Step();
            // The last pixel is width - 1 or height - 1. The position is part of the comparison,
            // so a failure names the corner.
            foreach (var (x, y) in new[] { (0, 0), (width - 1, 0), (0, height - 1), (width - 1, height - 1) })
                Assert.Equal((x, y, "all"), (x, y, Hit(x, y)));
        }
    }

    /// <summary>
    /// Sends one phase of the same finger and runs a frame. The height is fixed at 120, so touches
    /// differ across alone; the tests ask for this finger as pointer 0.
    /// </summary>
    static void Touch(TouchPhase phase, float x)
    {
        Runtime.Current.Input.Add(InputEvent.OfTouch(1, phase, new Vector2(x, 120)));
        Step();
    }

    /// <summary>
    /// Gives the name of the foremost hit, which is the first in the list, or null if there is
    /// none.
    /// </summary>
    string? Hit(float x, float y)
    {
        var hits = new List<UiRaycastHit>();
        Events.RayCastAll(new PointerEvent(Events) { Position = new Vector2(x, y) }, hits);
        return hits.Count == 0 ? null : hits[0].SceneObject!.Name;
    }

    /// <summary>
    /// Writes the object's name with each call, so one list shows the order across several objects.
    /// </summary>
    sealed class Recorder : ScriptComponent, IEnterHandler, IExitHandler, IDownHandler, IUpHandler, IClickHandler
    {
        public void OnEnter(PointerEvent? pointer) => Calls.Add($"{Name} enter");
        public void OnExit(PointerEvent? pointer) => Calls.Add($"{Name} exit");
        public void OnDown(PointerEvent? pointer) => Calls.Add($"{Name} down");
        public void OnUp(PointerEvent? pointer) => Calls.Add($"{Name} up");
        public void OnPointerClick(PointerEvent? pointer) => Calls.Add($"{Name} click {pointer!.ClickCount}");
    }

    /// <summary>
    /// Stands apart from the recorder, so an object can take drags without taking presses, and the
    /// other way round.
    /// </summary>
    sealed class Dragged : ScriptComponent, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
    {
        public void OnPotentialDrag(PointerEvent? pointer) => Calls.Add($"{Name} potential");
        public void OnBeginDrag(PointerEvent? pointer) => Calls.Add($"{Name} begin");
        public void OnDrag(PointerEvent? pointer) => Calls.Add($"{Name} drag");
        public void OnEndDrag(PointerEvent? pointer) => Calls.Add($"{Name} end");
    }

    /// <summary>
    /// Counts before it throws, so a test can tell that it was called.
    /// </summary>
    sealed class Failing : ScriptComponent, IClickHandler
    {
        public static int Count { get; private set; }

        public void OnPointerClick(PointerEvent? pointer)
        {
            Count++;
            throw new InvalidOperationException("wanted");
        }
    }

    /// <summary>
    /// Hides its own object while the click is still being handled.
    /// </summary>
    sealed class Closing : ScriptComponent, IClickHandler
    {
        public void OnPointerClick(PointerEvent? pointer) => SceneObject.SetActive(false);
    }

    /// <summary>
    /// Adds "True" if the click finds exactly one touch, with the finger number of the pointer that
    /// clicked.
    /// </summary>
    sealed class Asking : ScriptComponent, IClickHandler
    {
        public void OnPointerClick(PointerEvent? pointer) =>
            Calls.Add((Input.TouchCount == 1 && Input.GetTouch(0).FingerId == pointer!.PointerId).ToString());
    }
}
