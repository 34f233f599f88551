/*
 * Checks how queued input events become the state that a frame sees: mouse, touches, keys, typed
 * text and axes. The tests add events to the queue of the current runtime through Move, Button,
 * Key and Touch, let Step run a frame, and then read Input, so which events share a frame is part
 * of what is tested. Script builds an InputScript from a text, and its Play must come before the
 * Step of the same frame. Everything hangs on the runtime that EmptyWorld resets after a test.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class InputTests : EmptyWorld
{
    /// <summary>
    /// The four events are added before one frame, yet that frame stops at the press. The second
    /// move and the release wait for the next frame, or a click shorter than a frame would never be
    /// seen as held.
    /// </summary>
    [Fact]
    public void A_quick_click_is_held_for_one_frame_and_is_a_touch_too()
    {
        Move(10, 20);
        Button(true);
        Move(40, 20);
        Button(false);
        Step();
        Assert.Equal((true, true, false), (Input.IsMouseHeld(0), Input.WasMousePressed(0), Input.WasMouseReleased(0)));
        Assert.Equal(new Vector3(10, 20, 0), Input.MousePosition);
        Assert.Equal((0, TouchPhase.Began, new Vector2(10, 20)), Only(Input.Touches));
        Step();
        Assert.Equal((false, false, true), (Input.IsMouseHeld(0), Input.WasMousePressed(0), Input.WasMouseReleased(0)));
        Assert.Equal((0, TouchPhase.Ended, new Vector2(40, 20)), Only(Input.Touches));
        // The pointer went from 10 to 40 in this frame, and the axis gives a tenth of that way: 30
        // becomes 3.
        Assert.Equal(3f, Input.RawAxis("Pointer X"), 4);
        Step();
        Assert.Equal((0, false), (Input.TouchCount, Input.WasMouseReleased(0)));
    }

    [Fact]
    public void Fingers_keep_their_number_and_the_first_one_moves_the_mouse()
    {
        Touch(77, TouchPhase.Began, 1, 1);
        Touch(99, TouchPhase.Began, 5, 5);
        Step();
        // The outside numbers 77 and 99 become 0 and 1, in the order in which the fingers came
        // down.
        Assert.Equal([0, 1], Input.Touches.Select(touch => touch.FingerId));
        Assert.True(Input.IsMouseHeld(0));

        Touch(77, TouchPhase.Ended, 2, 1);
        Touch(99, TouchPhase.Moved, 9, 5);
        Step();
        Assert.Equal((new Vector2(4, 0), TouchPhase.Moved), (Input.GetTouch(1).Delta, Input.GetTouch(1).Phase));
        // The first finger leads the mouse, so its lifting at (2, 1) places the pointer there and
        // lets the button go, although the second finger is still down.
        Assert.Equal((new Vector3(2, 1, 0), false), (Input.MousePosition, Input.IsMouseHeld(0)));
        Step();
        // The second finger keeps the number 1 but now stands at index 0. GetTouch takes an index
        // and not a finger number, so GetTouch(1) throws.
        Assert.Equal((1, TouchPhase.Stationary, new Vector2(9, 5)), Only(Input.Touches));
        Assert.Throws<ArgumentOutOfRangeException>(() => Input.GetTouch(1));

        // The finger from before is still down, so the new one is not let in and the count stays
        // at 1.
        Input.MultiTouch = false;
        Touch(5, TouchPhase.Began, 0, 0);
        Step();
        Assert.Equal(1, Input.TouchCount);
    }

    [Fact]
    public void The_pointer_has_not_moved_where_it_leaps_from_the_mouse_to_a_finger_and_back()
    {
        List<float> moved = [];
        Move(900, 0);
        Step();
        Next(() => Touch(1, TouchPhase.Began, 100, 0));
        Next(() => Touch(1, TouchPhase.Moved, 120, 0));
        Next(() => Touch(1, TouchPhase.Ended, 120, 0));
        Next(() => Touch(2, TouchPhase.Began, 500, 0));
        Next(() => Touch(2, TouchPhase.Moved, 490, 0));
        Next(() => Touch(2, TouchPhase.Ended, 490, 0));
        Next(() => Move(910, 0));
        Next(() => Move(940, 0));
        // Moves within one source count, such as 100 to 120 for 2 and 500 to 490 for -1. A new
        // finger gives 0, and so does the return to the mouse at 910, measured neither from the
        // finger at 490 nor from the old mouse place at 900. After that 910 to 940 gives 3.
        Assert.Equal([0, 2, 0, 0, -1, 0, 0, 3], moved);

        // Runs one event in a frame of its own, so that the list holds one axis value for each
        // call.
        void Next(Action happen)
        {
            happen();
            Step();
            moved.Add(Input.RawAxis("Pointer X"));
        }
    }

    [Fact]
    public void No_change_of_the_mouse_button_is_lost_when_fingers_follow_each_other()
    {
        Touch(1, TouchPhase.Began, 1, 1);
        Step();
        Touch(1, TouchPhase.Ended, 1, 1);
        Touch(2, TouchPhase.Began, 5, 5);
        Step();
        // The first finger's release and the second one's press were added for the same frame. The
        // release shows now and the press one frame later, since in a single frame the button
        // would seem never to have changed.
        Assert.True(Input.WasMouseReleased(0));
        Step();
        Assert.True(Input.WasMousePressed(0));

        // A click beside a finger that holds the button is a touch of its own, first down and then up.
        Runtime.Current.Input.Add(InputEvent.OfButton(0, true));
        Runtime.Current.Input.Add(InputEvent.OfButton(0, false));
        Step();
        Assert.Equal(TouchPhase.Began, Input.Touches[^1].Phase);
        Step();
        Assert.Equal(TouchPhase.Ended, Input.Touches[^1].Phase);
    }

    [Fact]
    public void A_key_that_is_let_go_twice_holds_nothing_up()
    {
        Key(true);
        Step();
        Key(false);
        // The key is already up, so this second release is no change and must not push the text
        // behind it into a later frame.
        Key(false);
        Runtime.Current.Input.Add(InputEvent.OfText("a"));
        Step();
        Assert.Equal((true, "a"), (Input.WasKeyReleased(KeyCode.LeftShift), Input.TypedText));

        static void Key(bool isDown) => Runtime.Current.Input.Add(InputEvent.OfKey(KeyCode.LeftShift, isDown));
    }

    [Fact]
    public void Quick_taps_on_one_spot_are_counted()
    {
        var counts = new List<int>();
        // The places 100 and 105 are near enough to be one spot and give the counts 1 and 2; 300
        // is too far away and starts again at 1.
        foreach (var x in new[] { 100, 105, 300 })
        {
            Touch(1, TouchPhase.Began, x, 0);
            Touch(1, TouchPhase.Ended, x, 0);
            Step();
            counts.Add(Input.GetTouch(0).TapCount);
            // The release was put off by the press in the same frame. This second frame lets it
            // through before the next tap begins.
            Step();
        }

        Assert.Equal([1, 2, 1], counts);
    }

    [Fact]
    public void Keys_have_codes_names_and_axes()
    {
        Key(KeyCode.LeftShift, true);
        Key(KeyCode.A, true);
        Runtime.Current.Input.Add(InputEvent.OfText("A"));
        Runtime.Current.Input.Add(InputEvent.OfText("字"));
        Step();
        Assert.True(Input.IsKeyHeld("left shift") && Input.WasKeyPressed("a") && Input.IsKeyHeld(KeyCode.A) && Input.AnyPressed);
        Assert.Equal("A字", Input.TypedText);
        // The raw axis jumps to -1 at once, while the smoothed one has come to -0.3 after one
        // frame of a tenth of a second.
        Assert.Equal((-1f, -0.3f), (Input.RawAxis("Horizontal"), MathF.Round(Input.Axis("Horizontal"), 3)));

        Key(KeyCode.A, false);
        Step();
        // Names of keys ignore case, typed text lasts for one frame, and the shift key that is
        // still down keeps AnyHeld true.
        Assert.Equal((true, false, "", true), (Input.WasKeyReleased("A"), Input.IsKeyHeld("A"), Input.TypedText, Input.AnyHeld));
        Assert.Throws<ArgumentException>(() => Input.IsKeyHeld("no such key"));
        Assert.Throws<ArgumentException>(() => Input.Axis("no such axis"));
    }

    [Fact]
    public void A_script_plays_events_and_waits_for_frames_objects_and_log_lines()
    {
        var pictures = new List<(int, string)>();
        var script = Script("""
            # a comment
            at 3
            mouse 12 34.5   # another
            press left
            frames 2
            release left
            wait object Hero of the "day"
            text "say # this"
            wait log "is ready"
            key left shift down
            touch 4 down 1 2
            scroll 0 -1
            picture my file.png
            quit
            """, path => pictures.Add((GameClock.FrameCount + 1, path)));

        void Frame(int expected)
        {
            // Play comes before Step, so its events belong to the frame that Step then runs. For
            // the same reason the picture callback adds 1 to FrameCount.
            script.Play();
            Step();
            Assert.Equal(expected, GameClock.FrameCount);
        }

        Frame(1);
        Frame(2);
        Assert.False(Input.IsMouseHeld(0));
        Frame(3);
        Assert.Equal((true, new Vector3(12, 34.5f, 0)), (Input.WasMousePressed(0), Input.MousePosition));
        Frame(4);
        Assert.True(Input.IsMouseHeld(0));
        Frame(5);
        Assert.True(Input.WasMouseReleased(0));
        // The script has waited for this object since frame 5. The log line is written before the
        // script gets to its "wait log", and still satisfies it in frame 6.
        _ = new SceneObject("Hero of the \"day\"");
        EngineLog.Write("the game is ready now");
        Frame(6);
        Assert.Equal("say # this", Input.TypedText);
        Assert.True(Input.IsKeyHeld(KeyCode.LeftShift));
        Assert.Equal((1, -1f), (Input.TouchCount, Input.ScrollDelta.Y));
        Assert.Equal([(6, "my file.png")], pictures);
        Assert.True(Runtime.Current.Program.HasEnded);
    }

    [Theory]
    [InlineData("mouse 1", "line 1: something is missing")]
    [InlineData("mouse 1 2\n\npress up", "line 3: there is no mouse button \"up\"")]
    [InlineData("jump", "line 1: there is no command \"jump\"")]
    [InlineData("wait hero Hero", "line 1: wait takes object or log")]
    public void A_wrong_line_of_a_script_is_named_and_ends_the_program(string text, string message)
    {
        Script(text, _ => { }).Play();
        Step();
        Assert.Contains(message, Assert.Single(Lines).Text);
        Assert.Equal((true, 2), (Runtime.Current.Program.HasEnded, Runtime.Current.Program.ExitCode));
    }

    [Fact]
    public void A_script_clicks_and_waits_for_seconds_of_the_game()
    {
        Runtime.Current.Clock.CaptureFrameRate = 10;
        var script = Script("""
            click 12 34
            seconds 0.5
            text "later"
            """, _ => { });
        var clicks = new List<int>();
        Patience.StepWhile(static () => Input.TypedText.Length == 0, () =>
        {
            script.Play();
            Step();
            if (Input.WasMousePressed(0) || Input.WasMouseReleased(0))
                clicks.Add(GameClock.FrameCount);
        });

        // The click goes down in frame 1 and up in frame 3, so it is held for two frames.
        Assert.Equal([1, 3], clicks);
        Assert.Equal((new Vector3(12, 34, 0), 10), (Input.MousePosition, GameClock.FrameCount));
    }

    /// <summary>
    /// The file is deleted before the script plays, so the constructor must have read all of it.
    /// </summary>
    static InputScript Script(string text, Action<string> takePicture)
    {
        var path = Path.GetTempFileName();
        File.WriteAllText(path, text);
        var script = new InputScript(path, takePicture);
        File.Delete(path);
        return script;
    }

    /// <summary>
    /// Fails unless there is exactly one touch, and gives its values as a tuple that can be
    /// compared in one go.
    /// </summary>
    static (int, TouchPhase, Vector2) Only(Touch[] touches)
    {
        var touch = Assert.Single(touches);
        return (touch.FingerId, touch.Phase, touch.Position);
    }

    void Move(float x, float y) => Runtime.Current.Input.Add(InputEvent.OfPointer(new Vector2(x, y)));

    void Button(bool isDown) => Runtime.Current.Input.Add(InputEvent.OfButton(0, isDown));

    void Key(KeyCode key, bool isDown) => Runtime.Current.Input.Add(InputEvent.OfKey(key, isDown));

    void Touch(int finger, TouchPhase phase, float x, float y) =>
        Runtime.Current.Input.Add(InputEvent.OfTouch(finger, phase, new Vector2(x, y)));
}
