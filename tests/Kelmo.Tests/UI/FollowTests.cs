/*
 * Checks that elements of the UI stay on the screen where a camera sees their target in the world,
 * whether or not they are culled, and what becomes of them when camera, window or target change.
 * The constructor sets up a stage with a head to follow and two cameras that look at the origin,
 * and hands them to Lua, where the function plate makes an element that follows the head. Tests
 * change the world, step some frames and compare through AssertIsOver. A moved target gets one
 * frame to take effect, a new screen size gets two.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class FollowTests : PanelWorld
{
    readonly SceneObject stage = new("stage");
    readonly Camera south;
    readonly Camera east;

    public FollowTests()
    {
        south = Eye(new Vector3(0, 0, -10));
        east = Eye(new Vector3(10, 0, 0));
        Scripts.SetGlobal("south", south);
        Scripts.SetGlobal("east", east);
        // Stays at the origin until a test moves it, which is why some tests compare with the
        // default vector.
        Scripts.SetGlobal("head", Below(stage.Transform, "head"));
        Scripts.SetGlobal("layer", UIRoot.Current.GetLayerObject(3)!);
        // A plate with nil for its camera goes by the main camera. As reading the name of a
        // destroyed object raises an error, isGone asks whether pcall fails.
        Run("""
            function plate(name, culled, camera)
                local object = Engine.SceneObject.New(name)
                local rect = object:AddComponent(Engine.UiRect.BoundType())
                rect:SetParent(layer.Transform, false)
                rect.AnchorMin, rect.AnchorMax = Vector2.New(0, 0), Vector2.New(0, 0)
                UIFollowTarget.Follow(rect, head, culled)
                object:FindComponent('UIFollowTarget'):SetCamera(camera)
                return object
            end
            function isGone(object) return not pcall(function() return object.Name end) end
            """);
    }

    public override void Dispose()
    {
        // Both cameras and the head are children of the stage and go with it.
        EngineObject.Destroy(stage);
        base.Dispose();
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void An_element_stays_where_each_camera_sees_its_target(string culled)
    {
        // The flag is text because it is pasted into the script: a C# bool would be written
        // "True", which Lua does not know as a value.
        Run($"one, two = plate('one', {culled}, south), plate('two', {culled}, east)");
        var head = Get<Transform>("head");
        foreach (var place in new Vector3[] { default, new(1, 2, -3), new(-2, 1, 4) })
        {
            head.Position = place;
            Step();
            AssertIsOver("one", south, place);
            AssertIsOver("two", east, place);
        }

        // Another part of the screen, and another shape of it.
        east.ViewportRect = new Rect(0.5f, 0.25f, 0.5f, 0.5f);
        Runtime.Current.Rendering.ScreenSize = (1600, 720);
        head.Position = new Vector3(1, 1, 1);
        Step(2);
        AssertIsOver("one", south, head.Position);
        AssertIsOver("two", east, head.Position);

        // A script that wants larger panels in a narrow window.
        var scaler = UIRoot.Current.GetCanvasScaler()!;
        var usual = scaler.ReferenceResolution;
        scaler.ReferenceResolution = new Vector2(720, 720);
        Runtime.Current.Rendering.ScreenSize = (400, 700);
        Step(2);
        AssertIsOver("one", south, head.Position);
        // The scaler belongs to UIRoot.Current and not to this test, so it gets its resolution
        // back.
        scaler.ReferenceResolution = usual;
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void An_element_goes_over_to_the_next_main_camera(string culled)
    {
        south.SceneObject.Tag = east.SceneObject.Tag = "MainCamera";
        // Both cameras have the tag, so switching one off decides which is the main one.
        east.SceneObject.SetActive(false);
        Run($"one, two = plate('one', {culled}, nil), plate('two', {culled}, south)");
        var head = Get<Transform>("head");
        head.Position = new Vector3(1, 2, -3);
        Step();
        AssertIsOver("one", south, head.Position);

        // As in a cutscene, and with no camera at all in between.
        south.SceneObject.SetActive(false);
        // A frame without any active camera: the element must come through it and find the east
        // camera afterwards.
        Step();
        east.SceneObject.SetActive(true);
        Step();
        AssertIsOver("one", east, head.Position);
        // A camera that was set by name is kept even while its object is inactive.
        AssertIsOver("two", south, head.Position);
        south.SceneObject.SetActive(true);
        // This time the component is switched off and not its object: either way the camera stops
        // being the main one.
        east.Enabled = false;
        Step();
        AssertIsOver("one", south, head.Position);
    }

    [Fact]
    public void Nobody_lags_behind_a_camera_that_turns_late_also_when_others_appear()
    {
        // Turns the camera in every frame, in the late step. An element placed before that turn
        // would be one frame behind and miss the tolerance.
        south.SceneObject.AddComponent<Turning>();
        Run("one, two = plate('one', true, south), plate('two', false, south)");
        Step();
        for (var frame = 0; frame < 6; frame++)
        {
            // A newcomer halfway through must not bring the older elements out of their order
            // after the camera.
            if (frame == 3)
                Run("plate('three', true, south)");
            Step();
            AssertIsOver("one", south, default);
            AssertIsOver("two", south, default);
        }
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void Scripts_find_a_new_one_in_its_place_in_the_next_frame(string culled)
    {
        var head = Get<Transform>("head");
        head.Position = new Vector3(1, 2, -3);
        Run($"one = plate('one', {culled}, south)");
        var found = new SceneObject("reader").AddComponent<Reader>();
        found.Transform.SetParent(stage.Transform);
        // Runs inside the first frame after the plate was made, so the element must already be in
        // place when other scripts look, not only when the frame is over.
        found.Read = () => AssertIsOver("one", south, head.Position);
        Step();
        Assert.Null(found.Read);
    }

    [Fact]
    public void Out_of_sight_it_waits_outside_the_screen()
    {
        Run("one, two = plate('one', true, south), plate('two', true, east)");
        east.ViewportRect = new Rect(0.5f, 0, 0.5f, 1);
        var head = Get<Transform>("head");
        var (one, two) = (Get<SceneObject>("one").Transform, Get<SceneObject>("two").Transform);
        // Behind the south camera, which stands at z = -10 and looks towards the origin; for the
        // east one 30 to the side at a depth of 10.
        head.Position = new Vector3(0, 0, -30);
        Step();
        Assert.Equal(new Vector3(-1280, -720, 0), one.LocalPosition);
        Assert.Equal(new Vector3(-1280, -720, 0), two.LocalPosition);
        head.Position = new Vector3(0, 0, -20);
        Step();
        one.LocalPosition = Vector3.Zero;
        Step();
        // The zero set by hand survives the frame: an element that already waits is not placed
        // again while its target stays out of sight.
        Assert.Equal(Vector3.Zero, one.LocalPosition);
        head.Position = new Vector3(0, 1, 0);
        Step();
        AssertIsOver("one", south, head.Position);
        AssertIsOver("two", east, head.Position);
    }

    [Fact]
    public void Far_outside_it_stays_with_its_target_when_the_window_grows()
    {
        Run("one = plate('one', true, south)");
        var head = Get<Transform>("head");
        // Seen from the south camera this is 23 to the side at a depth of 10. Even with culling
        // on, the element has to be at its target's place there and not at the waiting place of
        // the test above.
        head.Position = new Vector3(23, 0, 0);
        Step();
        AssertIsOver("one", south, head.Position);
        Runtime.Current.Rendering.ScreenSize = (2560, 720);
        Step(2);
        AssertIsOver("one", south, head.Position);
    }

    [Fact]
    public void It_goes_with_its_target_unless_there_is_a_new_one()
    {
        Run("""
            one, two, three = plate('one', true, south), plate('two', true, south), plate('three', true, south)
            three:SetActive(false)
            """);
        Step();
        Run("""
            other = Engine.SceneObject.New('other')
            other.Transform.Position = Vector3.New(0, 2, 0)
            Engine.EngineObject.DestroyNow(head.SceneObject)
            """);
        // One frame after the head is destroyed the second element must still exist, or the script
        // below could not give it a new target. Two frames later the first one, which got none, is
        // gone.
        Step();
        Run("UIFollowTarget.Follow(two.Transform, other.Transform, true)");
        Step(2);
        Assert.True(Get<bool>("isGone(one)"));
        AssertIsOver("two", south, new Vector3(0, 2, 0));

        // The new one counts anew.
        Run("two:FindComponent('UIFollowTarget'):ClearTarget()");
        // A frame without a target begins the wait for the end. The new target must stop it for
        // good, so the element has to outlive three more frames.
        Step();
        Run("UIFollowTarget.Follow(two.Transform, other.Transform, true) three:SetActive(true)");
        Step(3);
        AssertIsOver("two", south, new Vector3(0, 2, 0));
        Assert.True(Get<bool>("isGone(three)"));
        // With the target cleared and none to replace it, three frames are enough for the element
        // to go.
        Run("two:FindComponent('UIFollowTarget'):ClearTarget() Engine.EngineObject.Destroy(other)");
        Step(3);
        Assert.True(Get<bool>("isGone(two)"));
    }

    [Fact]
    public void Markers_show_around_the_centre()
    {
        Run("""
            hero = Engine.SceneObject.New('hero').Transform
            hero:SetParent(head.Parent)
            own = plate('own', true, south)
            UIFollowTarget.Follow(own.Transform, hero, true, 5)
            one = plate('one', true, south)
            mark = Engine.SceneObject.New('mark')
            mark.Transform:SetParent(one.Transform, false)
            one:FindComponent('UIFollowTarget'):SetCulledObject(mark)
            UIFollowTarget.SetCullParameters(0, -1)
            """);
        var (head, mark) = (Get<Transform>("head"), Get<SceneObject>("mark").Transform);
        Step(2);
        Assert.Equal((0f, 1f), (mark.LocalPosition.Z, mark.LocalScale.X));
        // The distance 6.5 comes twice with different results: coming from the centre the mark
        // still shows, but after 7.5 it stays hidden until 4.5. So it takes a greater distance to
        // hide than to show again, and the order of the four places matters.
        foreach (var (place, isShown) in new[] { (6.5f, true), (7.5f, false), (6.5f, false), (4.5f, true) })
        {
            head.Position = new Vector3(place, 0, 0);
            Step();
            // A hidden mark is pushed far back in depth and not switched off, so its Z tells.
            Assert.Equal(isShown, mark.LocalPosition.Z > -2000);
        }

        // Just back, the mark is still close to nothing in size; with the next parameters it
        // reaches full size within two frames.
        Assert.InRange(mark.LocalScale.X, 0, 0.1f);
        Run("UIFollowTarget.SetCullParameters(0.45, 0)");
        Step(2);
        Assert.Equal(1, mark.LocalScale.X);
    }

    Camera Eye(Vector3 place)
    {
        // Placed below the stage before it gets its position, so that it turns to the origin from
        // its final place.
        var camera = Below(stage.Transform, "eye").SceneObject.AddComponent<Camera>();
        camera.Transform.Position = place;
        camera.Transform.LookAt(Vector3.Zero);
        return camera;
    }

    static Transform Below(Transform parent, string name)
    {
        var transform = new SceneObject(name).Transform;
        transform.SetParent(parent);
        return transform;
    }

    /// <summary>The UI's own camera sees the element where the world's camera sees the point.</summary>
    void AssertIsOver(string plate, Camera camera, Vector3 point)
    {
        var ui = UIRoot.Current.GetCameraObject()!.FindComponent<Camera>()!;
        var (seen, wanted) = (
            ui.WorldToScreen(Get<SceneObject>(plate).Transform.Position), camera.WorldToScreen(point));
        // Compares in pixels and leaves depth out, as the two cameras measure it in different
        // worlds. The fifth of a pixel leaves room for rounding.
        Assert.InRange(Vector2.Distance(new Vector2(seen.X, seen.Y), new Vector2(wanted.X, wanted.Y)), 0, 0.2f);
    }

    sealed class Reader : ScriptComponent
    {
        public Action? Read;

        protected internal override void OnFrame()
        {
            Read!();
            // Reached only if the check did not throw, so a null tells the test that it ran and
            // passed. Read has to be set before the first frame, as it is called without a look.
            Read = null;
        }
    }

    sealed class Turning : ScriptComponent
    {
        protected internal override void OnLate() => Transform.Rotate(0, 1, 0);
    }
}
