/*
 * Drives engine frames by hand and counts which script functions get called for object life,
 * triggers, visibility and touches. The constructor builds the scene and defines the Lua helpers
 * count and seen; a test then hooks counters up, moves objects or feeds input, steps frames, and
 * compares the text from Seen. Nothing happens between steps, so expected counts follow from the
 * number of frames. The runtime and the UI root are shared between tests, while the script host
 * and the scene objects belong to one test.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>A box in front of the main camera, ground below it, the UI before both, and scripts that watch.</summary>
public sealed class ScriptEventTests : IDisposable
{
    readonly GraphicsDevice device = new(NullOpenGl.FunctionAddress);
    readonly ScriptHost host = new();
    readonly SceneObject box = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
    readonly SceneObject visitor = new("visitor");
    readonly SceneObject ground = new("ground") { Layer = GameDefines.Current.LayerGround };
    readonly Camera camera = new SceneObject("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

    /// <summary>
    /// A capture rate of 50 makes a frame last 0.02 seconds, the same as the fixed step, so that
    /// frames and physics steps keep pace.
    /// </summary>
    public ScriptEventTests()
    {
        (Runtime.Current.Rendering.ScreenSize, Runtime.Current.Clock.CaptureFrameRate) = ((1280, 720), 50);
        GameClock.FixedStep = 0.02f;
        // The UI root outlasts a single test, so it is set up only when it has no canvas yet.
        if (UIRoot.Current.GetCanvas() == null)
            UIRoot.Current.Init();
        (camera.CullingMask, camera.Transform.Position) = (1 | 1 << GameDefines.Current.LayerGround, new Vector3(0, 3, -10));
        camera.Transform.LookAt(Vector3.Zero);
        ground.AddComponent<BoxCollider>().Size = new Vector3(20, 0.01f, 20);
        box.AddComponent<BoxCollider>().IsTrigger = true;
        visitor.Transform.Position = new Vector3(30, 0, 0);
        visitor.AddComponent<BoxCollider>();
        // The visitor is moved by setting its position; the body lets it take part in trigger
        // events without falling.
        visitor.AddComponent<Rigidbody>().IsKinematic = true;

        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.State.SetGlobal("box", box);
        // count returns a function that raises the counter of its name and keeps its first
        // argument in last. seen reports a name that was never counted as 0, so a missing call
        // shows up as text instead of an error.
        host.RunScript("""
            counts = {}
            function count(name)
              return function(first) counts[name], last = (counts[name] or 0) + 1, first end
            end
            function seen(...)
              local texts = {}
              for i, name in ipairs { ... } do texts[i] = name .. '=' .. (counts[name] or 0) end
              return table.concat(texts, ' ')
            end
            """);
    }

    /// <summary>
    /// Destroying an object can still call its destroy functions, so the objects go while the
    /// script state is alive. A test may have destroyed the box already.
    /// </summary>
    public void Dispose()
    {
        foreach (var target in (SceneObject[])[box, visitor, ground, camera.SceneObject])
            EngineObject.DestroyNow(target);
        host.State.Dispose();
        device.Dispose();
    }

    [Fact]
    public void Objects_that_have_ended_are_let_go_although_their_functions_hold_them()
    {
        // Each function holds the object and helper that in turn hold the function, a ring that
        // runs through both Lua and .NET.
        host.RunScript("""
            for i = 1, 50 do
              local object = Engine.SceneObject.New('passer-by')
              local helper = object:AddComponent(MonoHelper.BoundType())
              helper:AddUpdateFunction(function() return object, helper end)
              helper.OnBecameVisibleDelete = function() return object, helper end
              Engine.EngineObject.DestroyNow(object)
            end
            """);
        // Neither collector sees the whole ring, so both run in every round, with the finalizers
        // between them, until the count drops. The loop made 50 objects and 50 helpers; a count
        // below 50 shows that most were let go.
        Assert.True(Patience.Until(() =>
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            host.State.Collect();
            host.RunScript("collectgarbage()");
            return host.State.Translator.ObjectCount < 50;
        }));
    }

    [Fact]
    public void Scripts_hear_of_the_whole_life_of_an_object()
    {
        // The same frame function is added twice and must run twice per frame, while nil must be
        // accepted without effect.
        host.RunScript("""
            helper = box:AddComponent(MonoHelper.BoundType())
            helper:AddStartFunction(count 'start')
            local frame = count 'frame'
            helper:AddUpdateFunction(frame)
            helper:AddUpdateFunction(frame)
            helper:AddUpdateFunction(nil)
            helper:AddDestroyFunction(count 'destroy')
            helper:AddTriggerEnterFunction(count 'enter')
            helper:AddTriggerEnterFunction(function(other) assert(tostring(other):find('visitor')) end)
            helper:AddTriggerStayFunction(count 'stay')
            helper:AddTriggerExitFunction(count 'exit')
            helper:AddBecameVisibleFunction(count 'visible')
            helper:AddBecameInvisibleFunction(count 'hidden')
            helper.OnBecameVisibleDelete = count 'shown object'
            helper.OnBecameInvisibleDelete = count 'hidden object'
            """);
        Step(3);
        visitor.Transform.Position = box.Transform.Position;
        // The first of these frames brings the enter event and the other three bring stay.
        Step(4);
        visitor.Transform.Position = new Vector3(30, 0, 0);
        Step();
        // At a height of 500 the box is out of the camera's view.
        box.Transform.Position = new Vector3(0, 500, 0);
        Step();
        box.Transform.Position = Vector3.Zero;
        Step();
        EngineObject.DestroyNow(box);
        // The steps add up to 3 + 4 + 1 + 1 + 1 = 10 frames, and with two entries the frame
        // function runs 20 times.
        Assert.Equal("start=1 frame=20 destroy=1", Seen("start", "frame", "destroy"));
        Assert.Equal("enter=1 stay=3 exit=1", Seen("enter", "stay", "exit"));
        // The box is seen at the start and again on its return, with one disappearance between.
        Assert.Equal("visible=2 hidden=1", Seen("visible", "hidden"));
        Assert.Equal("shown object=2 hidden object=1", Seen("shown object", "hidden object"));
    }

    [Theory]
    [InlineData("AddStartFunction", "")]
    [InlineData("AddDestroyFunction", "Engine.EngineObject.Destroy(object)")]
    public void A_function_that_always_makes_the_next_object_leaves_the_frame_its_end(string listen, string last)
    {
        // Every object made calls make again when it starts or is destroyed, so without a bound
        // the first frame would never end.
        host.RunScript($$"""
            made = 0
            function make()
              made = made + 1
              local object = Engine.SceneObject.New('chain')
              if not isOver then object:AddComponent(MonoHelper.BoundType()):{{listen}}(make) end
              {{last}}
            end
            make()
            """);
        Step();
        var first = host.RunScript<double>("return made");
        Assert.InRange(first, 1000, 10_000);
        Step();
        // The chain goes on in the next frame from where it was cut: at least 1000 more, but no
        // more than the first frame made.
        Assert.InRange(host.RunScript<double>("return made"), first + 1000, 2 * first);
        // With isOver set, make adds no further function, so the chain runs out within the next
        // frames.
        host.RunScript("isOver = true");
        Step(2);
        // Copied into an array first, because destroying changes the set being walked.
        foreach (var target in Runtime.Current.Objects.All(typeof(SceneObject)).Where(static target => target.Name == "chain").ToArray())
            EngineObject.DestroyNow(target);
    }

    [Fact]
    public void A_function_that_fails_is_logged_with_its_calls_and_the_others_go_on()
    {
        // Neither call in the chain is a tail call, so wrapper keeps its frame and appears in the
        // logged trace. The second helper must count on although the first one fails.
        host.RunScript("""
            local function fail() error('oops') end
            function wrapper() fail() end
            box:AddComponent(MonoHelper.BoundType()):AddUpdateFunction(function() wrapper() end)
            box:AddComponent(MonoHelper.BoundType()):AddUpdateFunction(count 'frame')
            """);
        EngineEar.Expect("source:1: oops");
        Step(2);
        Assert.Equal("frame=2", Seen("frame"));
        var errors = EngineEar.Lines.FindAll(static line => line.Kind == LogKind.Exception);
        // One error for each of the two frames: a function that failed is called again.
        Assert.Equal(2, errors.Count);
        Assert.Contains("in function 'wrapper'", errors[0].Text);
    }

    [Fact]
    public void Entities_tell_whether_they_are_seen_until_the_scripts_are_loaded_anew()
    {
        var entity = box.AddComponent<MonoVisible>();
        host.State.SetGlobal("entity", entity);
        // Passing nil leaves the place free, and the first real function keeps it: 'second' stays
        // at 0.
        host.RunScript("""
            entity:SetVisibleFunction(nil)
            entity:SetVisibleFunction(count 'visible')
            entity:SetVisibleFunction(count 'second')
            entity:SetInvisibleFunction(count 'hidden')
            """);
        // The box comes into view here while the entity has no id yet, and this goes unreported.
        // Later calls pass the id, which is how last becomes 0; an id of 0 is valid.
        Step();
        entity.SetId(0);
        Look(away: true);
        Look(away: false);
        Assert.Equal("visible=1 second=0 hidden=1", Seen("visible", "second", "hidden"));
        Assert.Equal(0, host.RunScript<double>("return last"));
        // Going out of view while disabled is not reported, nor made up for after enabling.
        entity.SetEnabled(false);
        Look(away: true);
        entity.SetEnabled(true);
        // Unloading frees both places. The old visible function is silent when the box returns,
        // and the new invisible function is accepted and called once.
        host.UnloadAllScripts();
        host.RunScript("entity:SetInvisibleFunction(count 'second')");
        Look(away: false);
        Look(away: true);
        Assert.Equal("visible=1 second=1 hidden=1", Seen("visible", "second", "hidden"));
    }

    [Fact]
    public void Touches_that_no_control_takes_reach_the_scene()
    {
        // The button lies at the middle of the screen, so the click at 640, 360 ends there and the
        // one at 200, 300 goes through to the scene.
        var button = new SceneObject("button", typeof(UiRect), typeof(UILib.Image), typeof(UILib.Button));
        button.Transform.SetParent(UIRoot.Current.GetLayerObject(3)!.Transform, false);
        UIUtil.SetLayerRecursive(button, GameDefines.Current.LayerUI3);
        try
        {
            host.RunScript("""
                layer = SceneTouchLayer.Instance()
                layer.onClickFunc, layer.onPressFunc, layer.onReleaseFunc = count 'click', count 'press', count 'release'
                layer.onBeginDragFunc, layer.onEndDragFunc = count 'begin', count 'end'
                function layer.onDragFunc(place, zero, event)
                  count 'drag'(place)
                  assert(zero.x == 0 and event.Position.x == place.x)
                end
                """);
            Click(640, 360);
            Assert.Equal("click=0 press=0", Seen("click", "press"));
            Click(200, 300);
            Assert.Equal("click=1 press=1 release=1", Seen("click", "press", "release"));
            Assert.Equal("200 300", host.RunScript<string>("return last.x .. ' ' .. last.y"));
            // The pointer rests at the start before the button goes down; the three moves after it
            // make three drag calls.
            Move(200, 300);
            Button(true);
            Move(300, 300);
            Move(400, 300);
            Move(400, 350);
            Button(false);
            Assert.Equal("begin=1 drag=3 end=1", Seen("begin", "drag", "end"));
            host.RunScript("layer.onClickFunc = nil assert(layer.onClickFunc == nil)");
            Click(200, 300);
            // A new instance starts without the old functions. Presses stay at 3, from two clicks
            // and one drag on the old layer.
            host.RunScript("SceneTouchLayer.ReleaseInstance() SceneTouchLayer.Instance().onClickFunc = count 'next'");
            Click(200, 300);
            Assert.Equal("next=1 press=3", Seen("next", "press"));
        }
        finally
        {
            EngineObject.DestroyNow(button);
        }
    }

    [Fact]
    public void The_ground_under_a_point_is_found()
    {
        NavigationManager.ReleaseInstance();
        // Of four cells in a row, the first two carry flag 1. Walking from x 3 toward the middle
        // therefore ends between 2 and 2.5, just before them.
        NavigationManager.Current.SetCellFlags([[1], [1], [0], [0]], 4, 1);
        // The camera looks at the origin, so the middle of the screen meets the ground there. The
        // ground's top lies at 0.005 and the view falls 3 for every 10, which shifts z by about
        // 0.017. The box in the way is passed through. A miss gives zero coordinates, so only
        // IsGroundHit tells it from a hit at the origin.
        host.RunScript("""
            layer = SceneTouchLayer.New()
            local point = layer:RaycastGround(Vector3.New(640, 360, 0))
            assert(layer:IsGroundHit() and math.abs(point.x) < 0.01 and math.abs(point.z) < 0.1)
            local walkable = layer:FindWalkablePointToward(Vector3.New(3, 0, 0), Vector3.New(640, 360, 0))
            assert(walkable.x >= 2 and walkable.x < 2.5 and not layer:IsGroundHit())
            assert(layer:FindWalkablePointToward(Vector3.New(-3, 0, 0), Vector3.New(640, 360, 0)).x == 0)
            assert(layer:RaycastGround(Vector3.New(640, 719, 0)).y == 0 and not layer:IsGroundHit())
            """);
        // Without a camera tagged as the main one there is no ray, and the result is zero again.
        camera.Tag = "";
        host.RunScript("assert(layer:RaycastGround(Vector3.New(640, 360, 0)).x == 0)");
        NavigationManager.ReleaseInstance();
    }

    static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }

    void Look(bool away)
    {
        box.Transform.Position = new Vector3(0, away ? 500 : 0, 0);
        Step();
    }

    static void Move(float x, float y)
    {
        Runtime.Current.Input.Add(InputEvent.OfPointer(new Vector2(x, y)));
        Step();
    }

    static void Button(bool isDown)
    {
        Runtime.Current.Input.Add(InputEvent.OfButton(0, isDown));
        Step();
    }

    /// <summary>
    /// Press and release fall in separate frames, and the pointer stays where it was.
    /// </summary>
    static void Click(float x, float y)
    {
        Move(x, y);
        Button(true);
        Button(false);
    }

    /// <summary>
    /// The names go into the Lua text as they are, so they must not contain quotes.
    /// </summary>
    string Seen(params string[] names) => host.RunScript<string>($"return seen('{string.Join("', '", names)}')")!;
}
