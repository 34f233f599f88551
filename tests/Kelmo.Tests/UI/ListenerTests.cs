/*
 * Checks that input reaches Lua functions through the listener components, and that the Penetrate
 * components hand events on to objects beneath. Each test places objects with the script helper
 * add, hangs functions on their listeners, and then plays input with MoveTo, Press, Release, Click
 * or raw input events. The functions call note, and Taken gives back the names noted since it was
 * last asked, so expected strings show both the order and what did not happen. Long presses depend
 * on time and need Step between press and release.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class ListenerTests : PanelWorld
{
    /// <summary>Puts objects on a layer of the UI, later ones in front. All cover the middle of the screen.</summary>
    const string Objects = """
        objects = {}
        function add(name, ...)
            local object = Engine.SceneObject.New(name)
            objects[#objects + 1] = object
            object:AddComponent(UILib.Image.BoundType())
            for _, class in ipairs({ ... }) do object:AddComponent(class.BoundType()) end
            UI.UISceneObjectUtil.SetParent(object, UI.UIRoot.Instance:GetLayerObject(3))
            UI.UISceneObjectUtil.SetLocalPosition(object, 0, 0, 0)
            UI.UIUtil.SetLayerRecursive(object, GameDefines.LayerUI3)
            return object
        end

        function listen(listener, ...)
            for _, event in ipairs({ ... }) do
                listener[event] = function(data) note(event) end
            end
            return listener
        end
        """;

    /// <summary>
    /// The script makes a new list of objects for each test, so indices such as objects[1] follow
    /// the order of the add calls in that test.
    /// </summary>
    public ListenerTests() => Run(Objects);

    public override void Dispose()
    {
        Run("for _, object in ipairs(objects) do UI.UISceneObjectUtil.Release(object) end");
        // The pointer is put back in the corner, away from the middle where the next test places
        // its objects. The objects are gone by then, so no function hears of it.
        MoveTo(0, 0);
        GC.SuppressFinalize(this);
        base.Dispose();
    }

    [Fact]
    public void Presses_clicks_and_long_presses_come_in_order()
    {
        Run("""
            button = UI.ButtonLuaListener.Get(add('button'))
            listen(button, 'onPointerEnter', 'onPointerExit', 'onClickDown', 'onClickUp', 'onClick', 'onDblClick')
            button.longPressDuration = 0.5
            """);
        Click(640, 360);
        Press();
        Release();
        Press();
        Release();
        // The second click comes soon enough to be a double click, which is told before the plain
        // one. The third is plain again: a double click uses up both of its clicks and does not
        // pair with the next.
        Assert.Equal(
            "onPointerEnter onClickDown onClickUp onClick "
            + "onClickDown onClickUp onDblClick onClick onClickDown onClickUp onClick",
            Taken());

        // Without somebody who wants to hear of long presses, they are clicks.
        Press();
        // Forty steps are two thirds of a second, past the limit of 0.5.
        Step(40);
        Release();
        Assert.Equal("onClickDown onClickUp onClick", Taken());
        Run("listen(button, 'onLongPress', 'onLongPressUp')");
        Press();
        // 28 steps are about 0.47 seconds, just short of the limit, so nothing but the press has
        // been told. The next 40 pass it.
        Step(28);
        Assert.Equal("onClickDown", Taken());
        Step(40);
        Release();
        // Once a long press has been told, letting go no longer counts as a click.
        Assert.Equal("onLongPress onClickUp onLongPressUp", Taken());
    }

    [Theory]
    [InlineData("ButtonLuaListener", "onPointerExit onClickUp onLongPressUp")]
    [InlineData("ClickLuaListener", "onPointerExit onClickUp")]
    public void A_pointer_that_leaves_during_a_long_press(string listener, string expected)
    {
        // The functions are the same for both listeners, but only the button tells onLongPressUp.
        // Letting go outside still ends the press with onClickUp, and there is no onClick.
        Run($"local listener = UI.{listener}.Get(add('button')) listener.longPressDuration = 0.1 "
            + "listen(listener, 'onLongPress', 'onPointerExit', 'onClickUp', 'onLongPressUp', 'onClick')");
        MoveTo(640, 360);
        Press();
        Step(10);
        Assert.Equal("onLongPress", Taken());
        MoveTo(10, 10);
        Release();
        Assert.Equal(expected, Taken());
    }

    [Fact]
    public void Drags_and_every_other_event_reach_their_functions()
    {
        Run("""
            listen(UI.DragLuaListener.Get(add('drag').Transform), 'onBeginDrag', 'onDrag', 'onEndDrag')
            """);
        MoveTo(640, 360);
        Press();
        // Three units are too little to begin a drag. The move to 650 is enough, and tells the
        // beginning and the first onDrag together.
        MoveTo(643, 360);
        Assert.Equal("", Taken());
        MoveTo(650, 360);
        Release();
        Assert.Equal("onBeginDrag onDrag onEndDrag", Taken());

        // The new object is the second in the list and lies in front of the first. OnSelect is
        // called directly and has to bear nil as its data. Setting nil takes a function away,
        // while a value that is no function raises an error and leaves the old one in place.
        Run("""
            all = UI.EventLuaListener.Get(add('all'))
            listen(all, 'onScroll', 'onSelect', 'onDeselect', 'onSubmit', 'onUpdateSelect', 'onClick')
            UI.UIUtil.SimulateClickAndSubmit(objects[2])
            all:OnSelect(nil)
            all.onScroll = nil
            assert(all.onScroll == nil and not pcall(function() all.onClick = 5 end) and all.onClick ~= nil)
            """);
        Assert.Equal("onClick onSubmit onSelect", Taken());
        Run("listen(all, 'onScroll')");
        // The pointer still rests at 650, 360 from the drag, so the scrolling hits the object in
        // front.
        Runtime.Current.Input.Add(InputEvent.OfScroll(new Vector2(0, 1)));
        Step();
        Assert.Equal("onScroll", Taken());
    }

    [Fact]
    public void What_the_player_writes_reaches_its_functions()
    {
        Run("listener = UI.InputFieldLuaListener.Get(add('field', UILib.InputField)) "
            + "listener.onValueChanged = note listener.onEndEdit = function(text) note('end:' .. text) end");
        var field = Get<UILib.InputField>("objects[1]:FindComponent(UILib.InputField.BoundType())");
        // The label lies over the field and must not take the click, so it is no target for rays.
        var label = new SceneObject("label").AddComponent<UILib.Text>();
        label.Transform.SetParent(field.Transform, false);
        (label.Font, label.RaycastTarget, field.TextComponent) = (Font.CreateDynamic("", 16), false, label);
        Click(640, 360);
        Runtime.Current.Input.Add(InputEvent.OfText("hi"));
        Step();
        Click(10, 10);
        // The two characters arrive one by one, each with the whole value so far. The click
        // elsewhere ends the entry.
        Assert.Equal("h hi end:hi", Taken());
    }

    [Fact]
    public void Changes_of_controls_reach_their_functions()
    {
        // With a click function set, a click calls it and leaves the toggle as it is, so it stays
        // on. Once the listener is destroyed, the same click switches it off without a note.
        // Further on, 2.9 reaches the function as 2, a second Get returns the listener already
        // there, and the slider keeps its callback through being disabled. Get on an object
        // without a toggle fails and must leave no listener behind.
        Run("""
            local toggle = add('toggle', UILib.Toggle):FindComponent(UILib.Toggle.BoundType())
            local listener = UI.ToggleLuaListener.Get(toggle)
            listener.onValueChanged = function(on) note('toggle ' .. tostring(on)) end
            toggle.IsOn = true
            listener:SetClickFunction(function(on) note('click ' .. tostring(on)) end)
            UI.UIUtil.SimulateClick(objects[1])
            assert(toggle.IsOn)
            UI.UISceneObjectUtil.DestroyComponentImmediate(listener)
            UI.UIUtil.SimulateClick(objects[1])
            assert(not toggle.IsOn)

            local field = add('field', UILib.InputField):FindComponent(UILib.InputField.BoundType())
            listener = UI.InputFieldLuaListener.Get(objects[2])
            listener.onValueChanged = function(text) note(text) end
            field.Text = 'hello'

            local dropdown = add('dropdown', UILib.Dropdown):FindComponent(UILib.Dropdown.BoundType())
            listener = UI.DropdownLuaListener.Get(dropdown)
            assert(UI.DropdownLuaListener.Get(dropdown) == listener)
            listener.onValueChanged = function(index) note('choice ' .. index) end
            listener:OnValueChanged(2.9)

            local slider = add('slider', UILib.Slider):FindComponent(UILib.Slider.BoundType())
            slider.OnValueChangeCallback = function(value) note('slider ' .. value) end
            slider.Enabled = false
            slider.Enabled = true
            slider.Value = 0.5

            local empty = add('empty')
            assert(not pcall(UI.ToggleLuaListener.Get, empty))
            assert(empty:FindComponent(UI.ToggleLuaListener.BoundType()) == nil)
            """);
        Assert.Equal("toggle true click true hello choice 2 slider 0.5", Taken());
        var dropdown = Get<UILib.Dropdown>("objects[3]:FindComponent(UILib.Dropdown.BoundType())");
        dropdown.AddOptions(["a", "b"]);
        dropdown.Value = 1;
        Assert.Equal("choice 1 choice 1", Taken());
    }

    [Fact]
    public void Scroll_views_tell_where_they_are()
    {
        // The content is 500 high, so there is something to scroll. The cover lies in front of the
        // view and takes the pointer, so the drag only arrives because its component hands it to
        // scrollRect.
        Run("""
            local scroll = add('scroll', UILib.ScrollRect):FindComponent(UILib.ScrollRect.BoundType())
            local content = add('content')
            UI.UISceneObjectUtil.SetParent(content, objects[1])
            UI.UIRectTransformUtil.SetSizeDelta(content.Transform, 100, 500)
            scroll.Content = content.Transform
            scroll.onMoveCallback = function(x, y) where = y end
            local cover = add('cover', UI.PenetrateScrollRectEventer)
            cover:FindComponent(UI.PenetrateScrollRectEventer.BoundType()).scrollRect = scroll
            view = scroll
            """);
        Step(3);
        MoveTo(640, 360);
        Press();
        MoveTo(640, 380);
        Assert.True(Get<bool>("view.IsDragging"));
        MoveTo(640, 390);
        var before = Get<double>("where");
        MoveTo(640, 400);
        // Dragging the content upwards lowers the y that the callback is told.
        Assert.True(Get<double>("where") < before);
        Release();
        Assert.False(Get<bool>("view.IsDragging"));

        // A view that is hidden hears nothing of the end of its drag.
        Press();
        MoveTo(640, 420);
        // Hidden in the middle of a drag, the view does not get the release. Being hidden must
        // therefore end the drag, or it would still count as dragged when shown again.
        Run("for _, object in ipairs(objects) do object:SetActive(false) end");
        Release();
        Run("for _, object in ipairs(objects) do object:SetActive(true) end");
        Assert.False(Get<bool>("view.IsDragging"));

        // Both fingers begin and move before either is lifted. The drag has to last until the last
        // finger is gone, not just the first.
        for (var finger = 1; finger <= 2; finger++)
            foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Moved])
                Touch(finger, phase);
        Touch(1, TouchPhase.Ended);
        Assert.True(Get<bool>("view.IsDragging"));
        Touch(2, TouchPhase.Ended);
        Assert.False(Get<bool>("view.IsDragging"));

        static void Touch(int finger, TouchPhase phase)
        {
            // The number of the phase goes into the height, so a finger that has moved is at
            // another place than where it began. Each touch has a step of its own.
            Runtime.Current.Input.Add(InputEvent.OfTouch(finger, phase, new Vector2(640, 350 + 10 * (int)phase)));
            Step();
        }
    }

    [Fact]
    public void The_hint_of_an_entry_field_is_seen_unless_the_player_is_there()
    {
        var field = Get<UILib.InputField>("add('field', UILib.InputField):FindComponent(UILib.InputField.BoundType())");
        // Neither text may take rays, or the clicks would not be meant for the field.
        var (label, hint) = (new SceneObject("label").AddComponent<UILib.Text>(), new SceneObject("hint").AddComponent<UILib.Text>());
        label.Transform.SetParent(field.Transform, false);
        hint.Transform.SetParent(field.Transform, false);
        (label.Font, label.RaycastTarget, hint.RaycastTarget) = (Font.CreateDynamic("", 16), false, false);
        (field.TextComponent, field.Placeholder, field.isSelectHidePlaceHolder) = (label, hint, true);
        Click(640, 360);
        // The entry ends here but nothing else has been clicked, and the hint stays hidden. It
        // returns only with the click elsewhere.
        field.Deactivate();
        Step();
        Assert.False(hint.Enabled);
        Click(10, 10);
        Assert.True(hint.Enabled);

        Click(640, 360);
        // Hiding the field while the player is in it must also bring the hint back, and the next
        // click must still be able to hide it.
        field.SceneObject.SetActive(false);
        Step();
        field.SceneObject.SetActive(true);
        Step(2);
        Assert.True(hint.Enabled);
        Click(640, 360);
        Assert.False(hint.Enabled);
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void Stacked_objects_that_let_events_pass_hear_each_once(string once)
    {
        // The two upper objects pass events on. If both did so on their own, 'back' would hear one
        // click twice, through 'front' and through 'middle'. Each must hear it once with either
        // setting.
        Run($$"""
            for i, name in ipairs({ 'back', 'middle', 'front' }) do
                local object = i == 1 and add(name) or add(name, UI.PenetratePointerEventer)
                local eventer = object:FindComponent(UI.PenetratePointerEventer.BoundType())
                if eventer then eventer.isPenetrateOnce = {{once}} end
                local listener = UI.ClickLuaListener.Get(object)
                listener.onClick = function() note(name) end
                listener.onClickDown = function() downs = (downs or 0) + 1 end
            end
            """);
        Click(640, 360);
        // The names come from the back forwards, so an object passes the click on before its own
        // function runs.
        Assert.Equal("back middle front", Taken());
        Assert.Equal(3, Get<double>("downs"));
    }

    [Fact]
    public void An_event_passes_to_the_first_object_beneath_even_if_that_does_not_care()
    {
        // The child lies in front and has no listener, so the click goes up to its parent, which
        // passes it on. Beneath that is 'still', which has no listener either, and there the event
        // ends.
        Run("""
            UI.ClickLuaListener.Get(add('back')).onClick = function() note('back') end
            add('still')
            local front = add('front', UI.PenetrateClickEventer)
            child = add('child')
            UI.UISceneObjectUtil.SetParent(child, front)
            eventer = front:FindComponent(UI.PenetrateClickEventer.BoundType())
            """);
        Click(640, 360);
        Assert.Equal("", Taken());
        // Without the limit to one layer the click goes past 'still' and finds the listener of
        // 'back'.
        Run("eventer.PenetrateOneLayer = false");
        Click(640, 360);
        Assert.Equal("back", Taken());
    }

    [Fact]
    public void A_failing_function_stops_only_itself()
    {
        EngineEar.Expect("oops");
        // Both listeners sit on the same object, so one click calls the failing function and the
        // other one.
        Run("""
            local object = add('button')
            UI.ButtonLuaListener.Get(object).onClick = function() error('oops') end
            UI.ClickLuaListener.Get(object).onClick = function() note('click') end
            assert(not pcall(UI.ButtonLuaListener.Get(object).OnPointerClick, UI.ButtonLuaListener.Get(object), nil))
            """);
        Click(640, 360);
        Assert.Equal("click", Taken());

        // The press is over all the same.
        Run("""
            local listener = UI.ClickLuaListener.Get(objects[1])
            listener.longPressDuration = 0.1
            listener.onClickUp = function() error('oops') end
            listener.onLongPress = function() note('long') end
            """);
        Press();
        Release();
        // Ten steps are longer than the 0.1 seconds of a long press. Had the failing onClickUp
        // kept the press open, 'long' would be noted here as well.
        Step(10);
        Assert.Equal("click", Taken());

        // And it has begun all the same.
        Run("UI.ClickLuaListener.Get(objects[1]).onClickDown = function() error('oops') end");
        Press();
        Step(10);
        Release();
        // The failing onClickDown does not keep the time of the press from running. As it became a
        // long press, no click follows.
        Assert.Equal("long", Taken());
    }
}
